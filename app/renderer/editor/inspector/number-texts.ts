/**
 * Holds the limits of the font size and the pure conversions between numbers and the texts of the
 * inspector's fields.
 */
export const mixedValuePlaceholder = '–'
export const fontSizeMin = 8
export const fontSizeMax = 400

export function parseNumberInput(text: string): number | undefined {
  const trimmed = text.trim()
  // The whole text must be a number: "12." and ".5" pass, while "1e3" and "12px" give undefined.
  if (!/^[+-]?(\d+(\.\d*)?|\.\d+)$/.test(trimmed)) return undefined
  const number = Number(trimmed)
  return Number.isFinite(number) ? number : undefined
}

export function formatSliderValue(value: number, suffix = ''): string {
  return `${Number.isInteger(value) ? value : value.toFixed(2)}${suffix}`
}

export function clampFontSize(size: number): number {
  // Doubling and halving round to half steps: 12.3 becomes 24.6, then 25, then 12.5. Both limits
  // are whole, so rounding cannot leave the range.
  return Math.round(Math.min(fontSizeMax, Math.max(fontSizeMin, size)) * 2) / 2
}

export function formatStepperValue(value: number): string {
  return Number.isInteger(value) ? String(value) : value.toFixed(1)
}

/** Leaves digits and one decimal. */
export function sanitizeStepperInput(text: string): string {
  // "1.2.34" splits into "1" and the rest "234", of which one digit stays: "1.2". A dot at the end
  // is kept, so that typing can go on after "12.".
  const [whole = '', ...rest] = text.replace(/[^\d.]/g, '').split('.')
  return rest.length === 0 ? whole : `${whole}.${rest.join('').slice(0, 1)}`
}
