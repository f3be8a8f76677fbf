export {
  type PriorProject,
  priorRefOf,
  setPriorProjectPick,
  usePriorProject,
} from './prior-project.ts'
