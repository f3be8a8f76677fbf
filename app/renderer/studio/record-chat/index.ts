export { RecordChatEntry } from './record-chat-entry.tsx'
export { useRecordChatAddress } from './use-record-chat-address.ts'
