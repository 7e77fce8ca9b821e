import { StatusChip } from "../../ui/kit/sheets";
import { Glyph } from "../../ui/theme/glyph";
import { marks } from "../../ui/theme/marks";
import { useTheme } from "../../ui/theme/theme";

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
