export { CancelRunDialog } from './cancel-run-dialog.tsx'
export { RunCard } from './run-card.tsx'
export { ResultBadge, RunResultCard, RunResultCards } from './run-result-cards.tsx'
export * from './state/index.ts'
