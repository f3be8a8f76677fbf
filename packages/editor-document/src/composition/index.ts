export { sceneFieldOf, validateComposition } from './document-rules.ts'
export {
  type CompositionResult,
  parseComposition,
  safeParseComposition,
} from './parse-composition.ts'
export { SchemaError, type SchemaIssue } from './schema-error.ts'
export { transitionHandleLimits, type TransitionHandleLimits } from './transition-room.ts'
