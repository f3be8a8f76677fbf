export { useBriefQuestionsPending, useIsBrandLeftOut } from './brief-question-steps.ts'
export { OtherWays } from './choices/other-ways.tsx'
export { QuestionsDock } from './questions-dock.tsx'
