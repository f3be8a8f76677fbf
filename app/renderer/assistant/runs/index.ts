export { CancelRunDialog } from './cancel-run-dialog.tsx'
export { RunCard } from './run-card.tsx'
export { RunResultCard, RunResultCards } from './run-result-cards.tsx'
