export { revealTimeOf } from './reply-pacing.ts'
export type { RecordChatLine, RecordChatStage } from './saved-record-chat.ts'
export { type RecordChat, type ReplyId, useRecordChat } from './use-record-chat.ts'
