export { HOME_PROMPTS } from './home-prompts.ts'
export { useFileRules } from './use-file-rules.ts'
export { useTypingPlaceholder } from './use-typing-placeholder.ts'
