import { arabicPolicy } from "./policy-text-ar";
import { englishPolicy } from "./policy-text-en";

const MAILBOX = "privacy@firm.test";

test("both languages say the same things in the same places", () => {
  const [english, arabic] = [englishPolicy(MAILBOX), arabicPolicy(MAILBOX)].map(({ sections }) =>
    sections.map(({ topic, paragraphs }) => `${topic} ${paragraphs.length}`),
  );
  expect(arabic).toEqual(english);
  expect(english).toEqual([
    ...Array(5).fill("terms 2"),
    ...[3, 3, 3, 2, 2, 1, 2, 2, 2].map((paragraphs) => `privacy ${paragraphs}`),
  ]);
});

test.each([
  ["English", englishPolicy],
  ["Arabic", arabicPolicy],
])(
  "in %s a title names one section, and the mailbox stands where requests are explained",
  (_name, policy) => {
    const { sections } = policy(MAILBOX);
    expect(new Set(sections.map(({ title }) => title)).size).toBe(sections.length);
    const withMailbox = sections.flatMap(({ paragraphs }, section) =>
      paragraphs.flatMap((text, paragraph) => (text.includes(MAILBOX) ? [[section + 1, paragraph + 1]] : [])),
    );
    expect(withMailbox).toEqual([[6, 3]]);
  },
);
