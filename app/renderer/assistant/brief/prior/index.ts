export {
  type PriorProject,
  priorRefOf,
  setPriorProjectPick,
  usePriorProject,
} from './prior-project.ts'
export { useModelBrand } from './use-model-brand.ts'
