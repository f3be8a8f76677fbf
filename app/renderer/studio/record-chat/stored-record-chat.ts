import { storedJson } from '../../foundation/stored-values/index.ts'

export const storedRecordChat = storedJson('record-chat', () => sessionStorage)

export const clearSavedRecordChat = storedRecordChat.clear
