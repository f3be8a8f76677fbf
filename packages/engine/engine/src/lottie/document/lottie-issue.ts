/**
 * Pairs a finding's code with the code an import reports for it; a code missing from the table,
 * compared exactly, becomes `lottie-property-invalid`.
 */
export type LottieIssue = { code: string; path: string; message: string }

const IMPORT_ISSUE_CODES = [
  ['lottie-source-audit', 'unknown-source-field'],
  ['palette-position-slot-mismatch', 'palette-target-unmapped'],
  ['sdk-only-lottie-image-replacement', 'sdk-only-lottie-image-replacement'],
  ['lottie-json-unavailable', 'lottie-json-unavailable'],
] as const

export const lottieImportIssueCode = (code: string) =>
  IMPORT_ISSUE_CODES.find(([finding]) => finding === code)?.[1] ??
  ('lottie-property-invalid' as const)
