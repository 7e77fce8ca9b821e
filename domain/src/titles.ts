/** Finds the titles in front of a person's name, as in "م/ أحمد" and "Eng. Omar". */
export const TITLES =
  /^(?:(?:eng|engr|dr|mrs?|ms|[مدأا]|(?:ال)?(?:مهندس|دكتور|[أا]ستاذ)[ةه]?)(?:[\s./]+|$))+/i;
