export { followPointer } from './follow-pointer.ts'
export { formatTrimDuration, formatTrimTimecode, parseTrimTimecode } from './time-texts.ts'
export { barFractionOf } from './trim-session.ts'
export { type TrimEditor, useTrimEditor } from './use-trim-editor.ts'
