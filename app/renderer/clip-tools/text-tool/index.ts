/** "Adjust" for a result without a project: its cuts and fixes stay in the page. */

export type { SentenceEdits } from './sentence-edits.ts'
export { TextPanel } from './text-panel.tsx'
