export {
  batchesByExpiry,
  expiryClassOf,
  isUrgentExpiry,
  nextExpiringBatch,
} from './credit-expiry.ts'
export { CreditMeterBar, CreditMeterValue } from './credit-meter-bar.tsx'
export { balanceMeterOf, batchMeterOf, warningLevelOf } from './credit-meter.ts'
export {
  formatCreditDate,
  formatCreditNumber,
  useBatchExpiryText,
  useCreditAmountText,
  useCreditSourceLabel,
  useCreditWarningText,
  useMeterValueLabel,
} from './credit-texts.ts'
export { CreditCostWarning, CreditWarningLine } from './credit-warnings.tsx'
export { CreditsUsage } from './credits-usage.tsx'
export { useCreditHistory, useCredits } from './use-credits.ts'
