/*
 * Imports videos from links and keeps each link in the store of its composer while the service
 * works on it. `importLink` only adds to that store; the effect notices the new link and asks the
 * service. The answer takes the link out or, where another try makes sense, puts a failed copy in
 * its place.
 */
import { useEffect, useEffectEvent, useSyncExternalStore } from 'react'

import { SocialImportError } from '../../foundation/api/index.ts'
import { HOME_COMPOSER, type ImportingLink, useSharedAttachments } from '../attachments/index.ts'
import {
  type OnImported,
  type ServerImport,
  useServerImport,
} from '../video-import/server-import/index.ts'

/** A screen that comes back asks for none of them again. */
const asked = new WeakSet<ImportingLink>()

export type LinkImport = ServerImport & {
  importingLinks: readonly ImportingLink[]
  retry: (link: ImportingLink) => void
  remove: (link: ImportingLink) => void
}

/** Imports on the service whose links are kept with all that is unsent until it has taken them. */
export function useLinkImport(composer: string, onImported: OnImported): LinkImport {
  const { importingLinks, returnText } = useSharedAttachments()!
  const serverImport = useServerImport({ onImported })
  const linksNow = () => importingLinks.of(composer)
  const links = useSyncExternalStore(importingLinks.subscribe, linksNow)

  // Finds the link by identity; without `next` it is removed, otherwise the new one takes its
  // position.
  const replace = (link: ImportingLink, ...next: ImportingLink[]) =>
    importingLinks.set(
      composer,
      linksNow().flatMap((other) => (other === link ? next : other)),
    )

  const ask = useEffectEvent((link: ImportingLink) =>
    serverImport.importLink(link.url, link.title, (error) => {
      // A known code is final, while `UNKNOWN` and errors of other kinds may be tried again.
      const isRefused = error instanceof SocialImportError && error.code !== 'UNKNOWN'
      // Only the home composer shows links.
      const canTryAgain = error !== null && !isRefused && composer === HOME_COMPOSER
      if (error) returnText(composer)
      replace(link, ...(canTryAgain ? [{ ...link, hasFailed: true }] : []))
    }),
  )
  useEffect(() => {
    for (const link of links) {
      if (link.hasFailed || asked.has(link)) continue
      // Marked first, because the link stays in the list during the import and the effect runs
      // again when another is added.
      asked.add(link)
      ask(link)
    }
  }, [links])

  return {
    ...serverImport,
    importLink: (url, title) => importingLinks.set(composer, [...linksNow(), { url, title }]),
    isImporting: links.some(({ hasFailed }) => !hasFailed),
    importingLinks: links,
    // A new object is not in `asked`, so the effect takes it up like a new link.
    retry: (link) => replace(link, { url: link.url, title: link.title }),
    remove: (link) => replace(link),
  }
}
