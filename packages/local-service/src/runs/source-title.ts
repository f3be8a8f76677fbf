import { REPLIES } from '../assistant/replies.ts'
import { isTake, type StoredMedia } from '../media/media-record.ts'

const TITLE_WORDS = 10

/** The script below a request opens with its hook. */
export function scriptedTitleIn(request: string): string | undefined {
  const [firstLine = '', script] = request.split('\n')
  const words = script?.split(/(?<=[.!?…])\s/)[0]?.match(/\S+/g)
  if (!words || !firstLine.trimEnd().endsWith(':')) return undefined
  const title = words
    .slice(0, TITLE_WORDS)
    .join(' ')
    .replace(/[.,;:]$/, '')
  return words.length > TITLE_WORDS ? `${title}…` : title
}

/** A take's file name says nothing. */
export const titleOf = (source: StoredMedia, request: string): string =>
  isTake(source)
    ? (scriptedTitleIn(request) ?? REPLIES.untitledTake)
    : (source.name ?? source.fileName.replace(/\.\w+$/, ''))
