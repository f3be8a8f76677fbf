export { inspirationLabelOf, useFamilyTexts } from './edit-style-families.ts'
export { EditStylePoster, EditStyleSample } from './edit-style-sample.tsx'
