import { Glyph } from "../../ui/glyph";
import { marks } from "../../ui/marks";
import { StatusChip } from "../../ui/sheets";
import { useTheme } from "../../ui/theme";

interface MarkedChipProps {
  mark: keyof typeof marks;
  label: string;
  /** With a body: explained behind the chip. */
  title?: string;
  body?: string;
}

export function MarkedChip({ mark, ...chip }: MarkedChipProps) {
  const icon = (
    <Glyph size={16} color={useTheme().text}>
      {marks[mark]}
    </Glyph>
  );
  return <StatusChip {...chip} icon={icon} />;
}
