export { walkStyleColors } from './walk-fragment.ts'
