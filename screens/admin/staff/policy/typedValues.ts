// What administrators type into the policy: read as far as it can only mean one thing, and null for the rest.

/** "8.30", "0830" and "8:30 am" are 08:30, "17" is 17:00. "5" could be either half of the day. */
export function readTypedTime(text: string): string | null {
  const [, hours = '', minutes, half] =
    /^(\d{1,2})(?:[.:,h]?(\d{2}))?(?:([ap])\.?m\.?|h)?$/.exec(text.toLowerCase().replace(/\s/g, '')) ?? [];
  const hour = Number(hours);
  if (!hours || hour > 23 || Number(minutes ?? 0) > 59) return null;
  if (half && (hour < 1 || hour > 12)) return null;
  if (!half && minutes === undefined && hour > 0 && hour < 13) return null;
  const ofDay = half ? (hour % 12) + (half === 'p' ? 12 : 0) : hour;
  return `${String(ofDay).padStart(2, '0')}:${minutes ?? '00'}`;
}

/** A whole number with or without its unit: "20 min", "150m". A mark before three digits divides thousands. */
export function readTypedCount(text: string, unit: RegExp): number | null {
  const digits = text
    .trim()
    .toLowerCase()
    .replace(unit, '')
    .trim()
    .replace(/^([1-9]\d{0,2})[,.\s](\d{3})$/, '$1$2');
  return /^\d+$/.test(digits) ? Number(digits) : null;
}

/** "6.4402", "6,4402" and "6.4402° N". South and west are negative. */
export function readTypedDegrees(text: string): number | null {
  const [, degrees, side] = /^([-+]?\d+(?:[.,]\d+)?)\s*°?\s*([nesw]?)$/i.exec(text.trim()) ?? [];
  if (!degrees) return null;
  const value = Number(degrees.replace(',', '.'));
  return /[sw]/i.test(side ?? '') ? -Math.abs(value) : value;
}

/** Both coordinates, as maps copy them: "6.4402, 3.4705". */
export function splitTypedPosition(text: string): { latitude: string; longitude: string } | null {
  const part = String.raw`([-+]?\d+\.\d+\s*°?\s*[nesw]?)`;
  const [, latitude, longitude] =
    new RegExp(String.raw`^\(?\s*${part}\s*[,;\s]\s*${part}\s*\)?$`, 'i').exec(text.trim()) ?? [];
  return latitude && longitude ? { latitude: latitude.trim(), longitude: longitude.trim() } : null;
}
