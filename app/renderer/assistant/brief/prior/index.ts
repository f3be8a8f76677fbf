export {
  type PriorProject,
  priorRefOf,
  setPriorProjectPick,
  usePriorProject,
} from './prior-project.ts'
export { useBriefModel } from './use-brief-model.ts'
