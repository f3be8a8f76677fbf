/*
 * Compares the assets a project uses with a catalogue and throws at the first one that is absent
 * or of an unfitting kind. `checkProjectMedia` indexes the catalogue by id and flattens groups
 * into one list of items, then goes over that list twice, for backdrops and for the items' own
 * media. Lookups go through the catalogue, while the two exported checks at the end judge a kind
 * alone and so also serve callers that have no catalogue.
 */
import {
  allLayers,
  type Backdrop,
  type Composition,
  isHeardClip,
  isVisualClip,
  type MediaKind,
  type TimelineItem,
  type VisualClip,
} from '../items/index.ts'
import type { MediaReference } from './media-reference.ts'

type Catalogue = ReadonlyMap<string, MediaReference>

/** Refuses a project that uses a medium the catalogue lacks, or one of a kind that cannot serve. */
export function checkProjectMedia(project: Composition, media: readonly MediaReference[]): void {
  const catalogue: Catalogue = new Map(media.map((reference) => [reference.id, reference]))
  const items: TimelineItem[] = []
  for (const layer of allLayers(project)) collectItems(layer.clips, items)

  checkBackdrop(project.timeline.backdrop, catalogue)
  // Backdrops have a pass of their own, so a bad one on the second item is reported ahead of a
  // missing video on the first.
  for (const item of items) if ('backdrop' in item) checkBackdrop(item.backdrop, catalogue)
  for (const item of items) checkItem(item, catalogue)
}

function collectItems(items: readonly TimelineItem[], collected: TimelineItem[]): void {
  for (const item of items) {
    collected.push(item)
    // Groups may hold groups, so this descends to any depth; the group itself is kept in the list,
    // since it may have a backdrop or decorations too.
    if (item.kind === 'group') collectItems(item.children, collected)
  }
}

function checkBackdrop(backdrop: Backdrop | undefined, catalogue: Catalogue): void {
  // An absent backdrop also returns here, because undefined equals neither kind.
  if (backdrop?.kind !== 'media' && backdrop?.kind !== 'lottie') return
  const kind = catalogue.get(backdrop.assetId)?.kind
  if (!kind) throw new Error(`Missing editor backdrop media: ${backdrop.assetId}`)
  const accepted: MediaKind[] = backdrop.kind === 'lottie' ? ['lottie'] : ['image', 'video']
  if (!accepted.includes(kind)) throw new Error(`Invalid backdrop media kind: ${kind}`)
}

function checkItem(item: TimelineItem, catalogue: Catalogue): void {
  if (item.kind === 'effect') {
    expectMedia(item.effect.overlay, catalogue, 'Missing effect overlay media')
  } else if (isVisualClip(item)) {
    checkDecorations(item, catalogue)
    checkPicture(item, catalogue)
  }
  // This is no else branch: a visual clip that also counts as heard has both its picture and its
  // sound checked.
  if (isHeardClip(item) && item.audio) {
    // The assertion holds because `item.audio` is set, and for a given use `expectMedia` returns a
    // kind or throws.
    checkAudioClipMedia(expectMedia(item.audio, catalogue, 'Missing editor media')!, item.id)
  }
}

function checkDecorations(clip: VisualClip, catalogue: Catalogue): void {
  for (const { effect } of clip.effects ?? []) {
    expectMedia(effect.overlay, catalogue, 'Missing effect overlay media')
  }
  // A missing entry gives an undefined kind, so absence and a wrong kind end in the same message.
  if ('lut' in clip && clip.lut && catalogue.get(clip.lut.assetId)?.kind !== 'image') {
    throw new Error(`Missing LUT image: ${clip.lut.assetId}`)
  }
  // Without a transition both parts are undefined, which `expectMedia` takes as nothing used.
  const { overlay, sound } = clip.transitionOut ?? {}
  expectMedia(overlay, catalogue, 'Missing transition overlay media')
  const soundKind = expectMedia(sound, catalogue, 'Missing transition sound')
  if (soundKind) checkAudioClipMedia(soundKind, clip.id)
}

function checkPicture(clip: VisualClip, catalogue: Catalogue): void {
  switch (clip.kind) {
    case 'video':
      checkVideoClipMedia(expectMedia(clip.video, catalogue, 'Missing editor media')!, clip.id)
      return
    case 'image':
      return expectKind('image', clip.image, catalogue)
    case 'gif':
      return expectKind('gif', clip.gif, catalogue)
    case 'lottie':
      return expectKind('lottie', clip.lottie, catalogue)
    // A text draws no medium as its picture, so there is nothing to look up.
    case 'text':
  }
}

type AssetUse = { assetId: string }

/** The kind of a used medium; nothing where nothing is used. */
function expectMedia(
  use: AssetUse | undefined,
  catalogue: Catalogue,
  message: string,
): MediaKind | undefined {
  if (!use) return undefined
  const reference = catalogue.get(use.assetId)
  if (!reference) throw new Error(`${message}: ${use.assetId}`)
  return reference.kind
}

function expectKind(kind: MediaKind, { assetId }: AssetUse, catalogue: Catalogue): void {
  if (catalogue.get(assetId)?.kind !== kind) {
    throw new Error(`Missing or incompatible editor media: ${assetId}`)
  }
}

const MEDIA_NAMES: Record<MediaKind, string> = {
  video: 'video',
  audio: 'audio',
  image: 'image',
  gif: 'gif',
  lottie: 'Lottie',
}

export function checkVideoClipMedia(kind: MediaKind, clipId: string): void {
  // Kinds are also tested at run time; looking for an own key keeps inherited names such as
  // `toString` from passing.
  if (!Object.hasOwn(MEDIA_NAMES, kind)) throw new Error(`Unhandled visual media kind: ${kind}`)
  if (kind === 'video' || kind === 'gif') return
  throw new Error(`Video clip ${clipId} references ${MEDIA_NAMES[kind]} media`)
}

/** For everything that sounds: audio clips, the tracks of videos and the sounds of transitions. */
export function checkAudioClipMedia(kind: MediaKind, clipId: string): void {
  if (!Object.hasOwn(MEDIA_NAMES, kind)) throw new Error(`Unhandled audio media kind: ${kind}`)
  // Only the kind is known here, so a video passes whether or not it has a sound track.
  if (kind === 'video' || kind === 'audio') return
  throw new Error(`Audio clip ${clipId} references ${MEDIA_NAMES[kind]} media`)
}
