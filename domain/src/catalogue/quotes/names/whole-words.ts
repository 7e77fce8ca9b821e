/** Finds any of the words of an alternation where it stands alone in a text of words between single spaces. */
export const wholeWords = (alternation: string, flags = "gu"): RegExp =>
  new RegExp(`(?<=^| )(?:${alternation})(?= |$)`, flags);
