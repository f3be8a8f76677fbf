export { type SidePanels, sidePanels } from './side-panels.ts'
