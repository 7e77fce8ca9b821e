import { Glyph } from "../../ui/glyph";
import { marks } from "../../ui/marks";
import { StatusChip } from "../../ui/sheets";
import { useTheme } from "../../ui/theme";

interface OfflineChipProps {
  label: string;
  title: string;
  body: string;
}

export function OfflineChip(props: OfflineChipProps) {
  const cloud = (
    <Glyph size={18} color={useTheme().text}>
      {marks.cloud}
    </Glyph>
  );
  return <StatusChip {...props} icon={cloud} />;
}
