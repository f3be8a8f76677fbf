/*
 * Collects every reference from a project to a medium and reports those that cannot serve. Small
 * helpers turn each item into a list of uses, some with an objection that judges the opened
 * medium. The checker then goes through the project backdrop, the captions and the items of all
 * layers, and resolves each use against the opened media first and the known failures second.
 * Problems are gathered in a list, but a few cases throw and end the whole check.
 */
import {
  allLayers,
  type Backdrop,
  type Composition,
  type TimelineItem,
  type VisualClip,
  walkItems,
} from '@kavrix/editor-document'

import { isOpenedVideo, type MissingMediaUse, type OpenedMedia } from '../../opening/index.ts'
import { isStillImage, mediaKindOf, type MediaMap, requireAsset } from './project-media.ts'
import {
  backgroundTextureIdsOf,
  captionStylesOf,
  type StyleList,
  textStylesOf,
} from './text-input.ts'

type MediaUse = {
  assetId: string
  use: string
  /** Why the opened medium does not serve, if it does not. */
  objection?: (asset: OpenedMedia) => string | undefined
}

const usesOf = (user: { assetId: string } | undefined, use: string): MediaUse[] =>
  user ? [{ assetId: user.assetId, use }] : []

/**
 * Backdrops without an assetId, such as paint, use no medium.
 */
const backdropUsesOf = (backdrop?: Backdrop): MediaUse[] =>
  backdrop && 'assetId' in backdrop ? usesOf(backdrop, 'backdrop') : []

const textureUsesOf = (styles: StyleList): MediaUse[] =>
  backgroundTextureIdsOf(styles).map((assetId) => ({
    assetId,
    use: 'text-texture',
    objection: (asset) =>
      isStillImage(asset) ? undefined : `${mediaKindOf(asset)} media as a text background texture`,
  }))

/**
 * Textures and video clips bring an objection to the wrong kind of medium. Image, gif and lottie
 * pictures bring none, so here any opened medium passes for them.
 */
function pictureUsesOf(clip: VisualClip): MediaUse[] {
  if (clip.kind === 'text') return textureUsesOf(textStylesOf(clip))
  if (clip.kind === 'image') return usesOf(clip.image, 'picture')
  if (clip.kind === 'gif') return usesOf(clip.gif, 'picture')
  if (clip.kind === 'lottie') return usesOf(clip.lottie, 'picture')
  const objection = (asset: OpenedMedia): string | undefined =>
    isOpenedVideo(asset) ? undefined : `${asset.kind} media on a video clip`
  return [
    { assetId: clip.video.assetId, use: 'picture', objection },
    ...textureUsesOf(captionStylesOf(clip.captioned ?? {})),
  ]
}

function soundUsesOf(item: TimelineItem): MediaUse[] {
  if (!('audio' in item) || !item.audio) return []
  const { assetId } = item.audio
  // Unlike the other objections this one throws instead of returning a reason, so a sound on, say,
  // a still image stops the check and is not listed as an issue.
  const objection = (asset: OpenedMedia): undefined => {
    if (isOpenedVideo(asset) || asset.kind === 'audio') return
    throw new Error(`Asset ${assetId} has no audio track for clip ${item.id}`)
  }
  return [{ assetId, use: 'audio', objection }]
}

function itemUsesOf(item: TimelineItem): MediaUse[] {
  if (item.kind === 'group') return []
  if (item.kind === 'effect') return usesOf(item.effect.overlay, 'overlay')
  if (item.kind === 'audio') return soundUsesOf(item)
  return [
    ...backdropUsesOf('backdrop' in item ? item.backdrop : undefined),
    ...(item.effects ?? []).flatMap(({ effect }) => usesOf(effect.overlay, 'overlay')),
    ...usesOf('lut' in item ? item.lut : undefined, 'lut'),
    ...usesOf(item.transitionOut?.overlay, 'transition-overlay'),
    ...usesOf(item.transitionOut?.sound, 'transition-sound'),
    ...pictureUsesOf(item),
    ...soundUsesOf(item),
  ]
}

/** Every use of a medium that cannot be drawn. Throws for one that nobody tried to open. */
export function checkProjectMedia(
  project: Composition,
  media: MediaMap,
  missingMedia: ReadonlyMap<string, string> = new Map(),
): MissingMediaUse[] {
  const issues: MissingMediaUse[] = []
  const check = (itemId: string, uses: readonly MediaUse[]): void => {
    for (const { assetId, use, objection } of uses) {
      // An opened medium wins over a recorded failure for the same id. The objection is asked only
      // when there is no such failure, as it needs the opened asset.
      let reason = media.has(assetId) ? undefined : missingMedia.get(assetId)
      if (reason === undefined) {
        const asset = requireAsset(media, assetId)
        reason = objection?.(asset)
      }
      // Issues are per use: a missing asset that serves as both picture and audio of a clip is
      // listed twice.
      if (reason !== undefined) issues.push({ assetId, itemId, use, reason })
    }
  }
  check('project', backdropUsesOf(project.timeline.backdrop))
  check('captions', textureUsesOf(captionStylesOf(project.captions ?? {})))
  for (const { clips } of allLayers(project)) {
    for (const { item } of walkItems(clips)) check(item.id, itemUsesOf(item))
  }
  return issues
}
