export {
  EDIT_STYLE_FAMILY_SAMPLES,
  inspirationLabelOf,
  useFamilyTexts,
} from './edit-style-families.ts'
export { EditStylePoster, EditStyleSample } from './edit-style-sample.tsx'
