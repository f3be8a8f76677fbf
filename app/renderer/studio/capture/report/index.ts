export { buildEditPlan, type EditMarker } from './edit-plan.ts'
export { mergeTakeRaws, type TakeRaw } from './merge-takes.ts'
export { buildTakeReport, type TakeReport, toReportInput } from './take-report.ts'
