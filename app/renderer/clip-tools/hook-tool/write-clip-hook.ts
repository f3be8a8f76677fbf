import type { EditorDocument } from '@kavrix/editor-document'

import {
  type AgentHookText,
  type ClipRef,
  hookTextRef,
  type HookTextLook,
  moveClipToStart,
  removeClipByRef,
  textClipByRef,
  writeHookText,
} from '../hook/headline/index.ts'
import {
  applyHookLayers,
  type HookTeaser,
  readCollectionHook,
  withoutHookText,
} from '../hook/layers/index.ts'
import { withOwnEnds } from '../hook/ranges/index.ts'

export type Headline = { text: string; look: HookTextLook; original: AgentHookText | null }

/** The line that the clip opens with: the editor's hook text, else the headline. */
export function openingTextOf(document: EditorDocument, named: ClipRef | undefined) {
  return readCollectionHook(document).text ?? textClipByRef(document, hookTextRef(document, named))
}

/** Null takes it away. The headline replaces a hook text of the editor's. */
export function withHeadline(
  document: EditorDocument,
  named: ClipRef | undefined,
  headline: Headline | null,
): EditorDocument {
  const ref = hookTextRef(document, named)
  const bare = withoutHookText(document)
  if (!headline) return removeClipByRef(bare, ref)
  const { text, look, original } = headline
  return moveClipToStart(writeHookText(bare, ref, look, original, text), ref)
}

/** The headline shows from the first frame, over the teaser. */
export function withTeaser(
  document: EditorDocument,
  named: ClipRef | undefined,
  teaser: HookTeaser | null,
): EditorDocument {
  const hook = readCollectionHook(withOwnEnds(document))
  const hooked = applyHookLayers(document, { ...hook, teaser })
  return moveClipToStart(hooked, hookTextRef(hooked, named))
}
