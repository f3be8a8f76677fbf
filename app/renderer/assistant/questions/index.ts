export { useBriefQuestionsPending, useIsBrandLeftOut } from './brief-question-steps.ts'
export { QuestionsDock } from './questions-dock.tsx'
