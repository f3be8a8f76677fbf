export { scriptSchema } from './script-request.ts'
export {
  EMPTY_RECORDER_SCRIPT,
  sanitizeScriptBeat,
  scriptLinesOf,
  scriptTextOf,
} from './script-text.ts'
export { useScriptWriter, type WritingCallbacks } from './use-script-writer.ts'
