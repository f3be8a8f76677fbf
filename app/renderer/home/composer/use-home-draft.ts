import { useSyncExternalStore } from 'react'

import { HOME_COMPOSER, type SharedAttachments } from '../../features/attachments/index.ts'
import type { LinkImport } from '../../features/conversations/index.ts'
import type { SentParts } from './use-composer-start.ts'

/**
 * The words in the home composer, which stay until they are sent. Video links that are pasted leave
 * them and become videos; one that is typed stays.
 */
export function useHomeDraft(
  { local, texts }: SharedAttachments,
  { importLink }: LinkImport,
  sent: SentParts | undefined,
) {
  const { conversationId: composer = HOME_COMPOSER, text: sentText = '' } = sent ?? {}
  const draft = sentText + useSyncExternalStore(texts.subscribe, () => texts.of(composer))

  function setText(text: string): void {
    if (text.startsWith(sentText)) texts.set(composer, text.slice(sentText.length))
  }

  function takeLinks(text: string): boolean {
    const { rest, serverLinks, hasVideoLinks } = local.takeVideoLinks(text)
    for (const { link } of serverLinks) importLink(link, null)
    if (hasVideoLinks) setText(rest)
    return hasVideoLinks
  }

  return {
    draft,
    setDraft(value: string): void {
      const isFilledAtOnce = draft === '' && value.trim().length > 1
      if (!isFilledAtOnce || !takeLinks(value)) setText(value)
    },
    /** True when the composer took the paste. */
    pasteIntoDraft: (pasted: string, start: number, end: number) =>
      takeLinks(draft.slice(0, start) + pasted + draft.slice(end)),
  }
}
