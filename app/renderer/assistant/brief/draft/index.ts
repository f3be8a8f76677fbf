export {
  type BriefDraft,
  type BriefLevel,
  briefLevelOf,
  hasOwnBrand,
  isLookReference,
  type PriorProjectRef,
  takesPriorProject,
} from './brief-draft.ts'
export { editedBriefOf, isBriefDraftChanged } from './edited-brief.ts'
export { useBriefDraft } from './use-brief-draft.ts'
