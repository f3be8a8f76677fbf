import { parseAsBoolean, useQueryState } from 'nuqs'
import { useState } from 'react'

import { useIsBelowDesktop } from '../../design-system/index.ts'
import { clearSavedRecordChat } from './stored-record-chat.ts'

/** The record chat opens only in a wide window, but stays when that narrows: it may hold a take. */
export function useRecordChatAddress() {
  const [isAsked, setAsked] = useQueryState('record', parseAsBoolean)
  const isCompact = useIsBelowDesktop()
  const [wasOpen, setWasOpen] = useState(false)
  const isOpen = isAsked === true && (wasOpen || !isCompact)
  if (isOpen !== wasOpen) setWasOpen(isOpen)

  function change(next: true | null): void {
    clearSavedRecordChat()
    void setAsked(next)
  }

  return { isOpen, openAfresh: () => change(true), close: () => change(null) }
}
