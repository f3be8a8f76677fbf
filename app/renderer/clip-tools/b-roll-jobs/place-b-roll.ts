import type { EditorDocument, MediaReference } from '@kavrix/editor-document'

import { brollClips } from '../../editor/media/b-roll-clips.ts'
import { cutBrollRange, insertCollectionMedia, keptRanges, keptRangeStarts } from '../hook/index.ts'
import { sentenceClipSpan } from '../kept-time.ts'
import type { BrollJob } from './b-roll-upload-store.ts'

/** Null when the sentence was cut while its file uploaded. */
export function placeBroll(
  document: EditorDocument,
  { sentence, replaced, file, video }: BrollJob,
  url: string,
  reference: MediaReference,
): EditorDocument | null {
  const span = sentenceClipSpan(keptRanges(document), keptRangeStarts(document), sentence)
  if (!span) return null
  // Cuts during the upload may have moved the old one.
  const old = replaced && brollClips(document).find(({ clipId }) => clipId === replaced.clipId)
  const { width, height } = file
  return insertCollectionMedia(
    old ? cutBrollRange(document, old, span) : document,
    { ...span, name: file.file.name, url, width, height, ...(video && { video }) },
    reference,
  )
}
