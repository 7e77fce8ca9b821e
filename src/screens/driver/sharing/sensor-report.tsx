export function DutySensorReport(_props: { subject: string; trip: string | null }) {
  return null;
}
