export { useBriefQuestionsPending, useIsBrandLeftOut } from './brief-question-steps.ts'
export { openChoicesQuestion } from './choices/choice-rules.ts'
export { QuestionsDock } from './questions-dock.tsx'
