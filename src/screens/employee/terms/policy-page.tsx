/*
 * Lays out the terms in the language that the context gives, with the caller's decision controls
 * after the last section. Before the app, all sections are open and a list of their titles at the
 * top jumps to them, using the positions that each section reports once it is laid out. When
 * opened to change choices, the titles fold their sections instead, and a button at the end leads
 * back.
 */
import { type ReactNode, type RefObject, useContext, useRef, useState } from "react";
import { Pressable, ScrollView, StyleSheet, View } from "react-native";
import { policyLabels } from "../../../ui/frame/policy-labels";
import { PrivacyContact } from "../../../ui/frame/privacy";
import { goBackOr } from "../../../ui/go-back";
import { Button } from "../../../ui/kit";
import { languageNames } from "../../../ui/theme/language-names";
import { useTheme } from "../../../ui/theme/theme";
import { fontSize, inlineSlop, inlineTarget, spacing } from "../../../ui/theme/tokens";
import { WholeScreen } from "../../../ui/theme/whole-screen";
import { PolicyLanguage, TextInPolicyLanguage } from "./policy-language";
import { type PolicySection } from "./policy-section";
import { legalPolicy, TERMS_VERSION } from "./policy-text";

interface PolicyPageProps {
  /**
   * Owned by the caller, who scrolls through it to the decision; the page itself uses it to jump
   * to a section.
   */
  page: RefObject<ScrollView | null>;
  /** Whether the page is opened from the app to change choices: its sections fold, and a button leads back to work. */
  manage: boolean;
  /**
   * The page keeps no language of its own: the caller changes it, and the new one arrives through
   * the context.
   */
  switchLanguage(): void;
  children: ReactNode;
}

/** The whole text of the terms, with what there is to decide at its end. */
export function PolicyPage({ page, manage, switchLanguage, children }: PolicyPageProps) {
  const palette = useTheme();
  const language = useContext(PolicyLanguage);
  const labels = policyLabels[language];
  // Titles are also the keys of the sections, their positions and the open one, so a language
  // switch folds an open section unless the other language has the same title.
  const { title, summary, sections } = legalPolicy[language];
  /** Where each section begins, once it has been laid out. */
  const positions = useRef(new Map<string, number>());
  // Title of the one open section, or null; opening another closes it. Used only with `manage`.
  const [expanded, setExpanded] = useState<string | null>(null);

  const scrollTo = (name: string) => {
    const y = positions.current.get(name);
    // Sections lie directly in the scrolled content, so their y is the scroll offset: a section
    // laid out at 900 is reached by scrolling to 900. Before its layout is known, a press does
    // nothing.
    if (y !== undefined) page.current?.scrollTo({ y, animated: false });
  };
  // The version number stands between isolate marks, so that it keeps its left-to-right order
  // inside Arabic text.
  return (
    <WholeScreen rtl={language === "ar"} style={{ backgroundColor: palette.background }}>
      <ScrollView ref={page} contentContainerStyle={styles.page}>
        <TextInPolicyLanguage role="heading" style={styles.title}>
          {title}
        </TextInPolicyLanguage>
        <TextInPolicyLanguage>{summary}</TextInPolicyLanguage>
        <TextInPolicyLanguage style={[styles.small, { color: palette.textMuted }]}>
          {`${labels.version} \u2066${TERMS_VERSION}\u2069`}
        </TextInPolicyLanguage>
        <Button
          variant="secondary"
          title={languageNames[language === "ar" ? "en" : "ar"]}
          onPress={switchLanguage}
        />
        <PrivacyContact language={language} />
        {!manage &&
          sections.map((section) => (
            <TextButton key={section.title} title={section.title} onPress={() => scrollTo(section.title)} />
          ))}
        {sections.map((section) => (
          <View
            key={section.title}
            style={styles.section}
            onLayout={({ nativeEvent }) => positions.current.set(section.title, nativeEvent.layout.y)}
          >
            {manage ? (
              <TextButton
                title={section.title}
                expanded={section.title === expanded}
                onPress={() => setExpanded(section.title === expanded ? null : section.title)}
              />
            ) : (
              <TextInPolicyLanguage role="heading" style={styles.heading}>
                {section.title}
              </TextInPolicyLanguage>
            )}
            {(!manage || section.title === expanded) && <Paragraphs {...section} />}
          </View>
        ))}
        {children}
        {manage && <Button variant="secondary" title={labels.back} onPress={() => goBackOr("/")} />}
      </ScrollView>
    </WholeScreen>
  );
}

function Paragraphs({ paragraphs }: PolicySection) {
  // The index is a sufficient key, since paragraphs have no id and keep their order, and two may
  // read alike.
  return paragraphs.map((text, index) => <TextInPolicyLanguage key={index}>{text}</TextInPolicyLanguage>);
}

interface TextButtonProps {
  title: string;
  /** Whether the section is open, for a title that opens and closes its section. */
  expanded?: boolean;
  onPress(): void;
}

function TextButton({ title, expanded, onPress }: TextButtonProps) {
  const palette = useTheme();
  const words = (
    <TextInPolicyLanguage style={[styles.link, { color: palette.primary }]}>{title}</TextInPolicyLanguage>
  );
  // Compared with undefined, since false also means a foldable title, just one that is closed.
  const isFold = expanded !== undefined;
  // The heading role needs a view of its own, because the pressable already has the role of a
  // button.
  return (
    <View role={isFold ? "heading" : undefined}>
      <Pressable
        role="button"
        aria-expanded={expanded}
        hitSlop={inlineSlop}
        onPress={onPress}
        style={styles.button}
      >
        {words}
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { gap: spacing.md, padding: spacing.md },
  title: { fontSize: fontSize.lg, fontWeight: "700" },
  small: { fontSize: fontSize.sm },
  section: { gap: spacing.sm },
  heading: { fontWeight: "700" },
  button: { minHeight: inlineTarget, justifyContent: "center" },
  link: { fontWeight: "600" },
});
