export interface PolicySection {
  topic: "terms" | "privacy";
  /** Unique within its language, since a section is found by its title. */
  title: string;
  paragraphs: readonly string[];
}

export interface PolicyText {
  title: string;
  summary: string;
  sections: readonly PolicySection[];
}

export function section(
  topic: PolicySection["topic"],
  title: string,
  ...paragraphs: string[]
): PolicySection {
  return { topic, title, paragraphs };
}
