import { type EditorDocument, hookTextDefaultY } from '@kavrix/editor-document'

import { changeClipByRef, type ClipRef, textClipByRef } from './clip-refs.ts'

/** Shares of the display's height. */
const TOLERANCE = 0.02
const HIGH = 0.25

function placeHookTextClear(document: EditorDocument, ref: ClipRef): EditorDocument {
  const clip = textClipByRef(document, ref)
  if (!clip) return document
  const y = hookTextDefaultY(document, clip)
  const { sizing, transform } = clip
  const isCentred = sizing.mode !== 'intrinsic' || sizing.anchorY === 0.5
  if (transform.y === y && isCentred) return document
  return changeClipByRef(document, ref, () => ({
    ...clip,
    transform: { ...transform, y },
    sizing: sizing.mode === 'intrinsic' ? { ...sizing, anchorY: 0.5 } : sizing,
  }))
}

/** A headline near the top or at its automatic place follows a new framing; a moved one stays. */
export function replaceHookTextIfHigh(
  before: EditorDocument,
  after: EditorDocument,
  ref: ClipRef,
): EditorDocument {
  const clip = textClipByRef(after, ref)
  if (!clip) return after
  const { height } = before.project.display
  const { y } = clip.transform
  const isHigh =
    y <= HIGH * height || Math.abs(y - hookTextDefaultY(before, clip)) <= TOLERANCE * height
  return isHigh ? placeHookTextClear(after, ref) : after
}
