import { Path } from "react-native-svg";

/** Shapes for a `Glyph`. They are drawn, since not every phone has such signs in its fonts. */
export const marks = {
  check: <Path d="M4 13l5.5 5.5L20 7" />,
  cross: <Path d="M6 6l12 12M18 6L6 18" />,
  exclamation: <Path d="M12 4v10M12 19.5v.01" strokeWidth={4.5} />,
  warning: <Path d="M12 3L2 21h20L12 3zM12 10v4.5M12 18v.01" />,
  info: <Path d="M12 2.5a9.5 9.5 0 1 0 0 19 9.5 9.5 0 0 0 0-19zM12 11v6M12 7v.01" />,
  clock: <Path d="M12 2.5a9.5 9.5 0 1 0 0 19 9.5 9.5 0 0 0 0-19zM12 7v5l3.5 2" />,
  down: <Path d="M6 9.5l6 6 6-6" />,
  up: <Path d="M6 14.5l6-6 6 6" />,
  cloud: <Path d="M7 19a5 5 0 0 1-.6-9.96 6 6 0 0 1 11.5 1.5A4.3 4.3 0 0 1 17.5 19z" />,
  dot: <Path d="M12 12v.01" strokeWidth={14} />,
  ring: <Path d="M12 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16z" />,
  half: <Path d="M12 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16zM12 4v16M14 5v14M16 6v12M18 8v8" />,
  again: <Path d="M19.5 13a7.5 7.5 0 1 1-2.2-6.3L20 9.5M20 4v5.5h-5.5" />,
  more: <Path d="M5 12v.01M12 12v.01M19 12v.01" strokeWidth={4.5} />,
};
