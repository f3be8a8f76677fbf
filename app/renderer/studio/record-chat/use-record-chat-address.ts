import { parseAsBoolean, useQueryState } from 'nuqs'
import { useState } from 'react'

import { useIsBelowDesktop } from '../../design-system/index.ts'

/** The record chat opens only in a wide window, but stays when that narrows: it may hold a take. */
export function useRecordChatAddress() {
  const [isAsked, setAsked] = useQueryState('record', parseAsBoolean)
  const isCompact = useIsBelowDesktop()
  const [wasOpen, setWasOpen] = useState(false)
  const isOpen = isAsked === true && (wasOpen || !isCompact)
  if (isOpen !== wasOpen) setWasOpen(isOpen)

  return { isOpen, open: () => void setAsked(true), close: () => void setAsked(null) }
}
