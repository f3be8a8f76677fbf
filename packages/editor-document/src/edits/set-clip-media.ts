import { transcriptOf } from '../captions/index.ts'
import type { MediaAsset } from '../document/index.ts'
import type {
  AudioClip,
  Clip,
  Composition,
  Crop,
  FramedClip,
  GifClip,
  ImageClip,
  TimelineItem,
  Transform,
  VideoClip,
} from '../items/index.ts'
import type { Tick } from '../time.ts'
import { playableTicks } from './create-media-clip.ts'
import { findItemForEdit } from './find-item.ts'
import { mergeFields } from './merge-fields.ts'
import type { EditResult } from './project-edit.ts'
import { retimeEffect, retimeTracks } from './retime-tracks.ts'
import { replaceWithShift } from './timing/shift-after-edit.ts'

/** Shows another medium in the place and look of a clip, from the medium's start. */
export function setClipMedia(project: Composition, clipId: string, media: MediaAsset): EditResult {
  const located = findItemForEdit(project, clipId)
  return replaceWithShift(project, located, clipWithMedia(project, located.item, media))
}

function clipWithMedia(project: Composition, clip: TimelineItem, media: MediaAsset): Clip {
  if (clip.kind === 'video' && media.kind === 'video') return videoWithMedia(project, clip, media)
  if (clip.kind === 'audio' && media.kind === 'audio') return audioWithMedia(project, clip, media)
  const isPicture = clip.kind === 'image' || clip.kind === 'gif'
  if (isPicture && (media.kind === 'image' || media.kind === 'gif')) {
    return pictureWithMedia(clip, media)
  }
  throw new Error(`A ${clip.kind} clip cannot show ${media.kind} media`)
}

type MediaOf<Kind extends MediaAsset['kind']> = Extract<MediaAsset, { kind: Kind }>

function videoWithMedia(project: Composition, clip: VideoClip, media: MediaOf<'video'>): VideoClip {
  const { assetId } = media
  const playable = playableTicks(project, media, clip.speed)
  return mergeFields(fromStart(clip, fillingCrop(clip.transform, media)), {
    durationTicks: Math.min(clip.durationTicks, playable),
    video: { assetId },
    audio: media.hasAudio ? { ...clip.audio, assetId } : undefined,
    captioned: captionsForMedia(project, clip, assetId),
  })
}

/** Words and spans belong to the old speech; without a transcript there is nothing to show. */
function captionsForMedia(
  { captions }: Composition,
  { captioned }: VideoClip,
  assetId: string,
): VideoClip['captioned'] {
  if (!captioned || !captions || !transcriptOf(captions.transcripts, assetId)) return undefined
  return mergeFields(captioned, { words: undefined, fromTicks: undefined, toTicks: undefined })
}

function audioWithMedia(project: Composition, clip: AudioClip, media: MediaOf<'audio'>): AudioClip {
  return {
    ...clip,
    contentInTicks: 0,
    durationTicks: playableTicks(project, media, clip.speed),
    audio: { ...clip.audio, assetId: media.assetId },
  }
}

/** An image or GIF clip, with the fields that only one of them has. */
type PictureClip = Omit<ImageClip, 'kind' | 'image'> & {
  kind: 'image' | 'gif'
  image?: ImageClip['image']
  gif?: GifClip['gif']
  speed?: GifClip['speed']
  wrap?: GifClip['wrap']
}

function pictureWithMedia(clip: ImageClip | GifClip, media: MediaOf<'image' | 'gif'>): Clip {
  // An image has no speed, so its content time goes as the timeline's.
  const paceChange = media.kind === 'image' && 'speed' in clip ? (clip.speed ?? 1) : 1
  const moved: PictureClip = fromStart(clip, fillingCrop(clip.transform, media), paceChange)
  const { kind: _kind, image: _image, gif: _gif, speed, wrap = 'repeat', ...shared } = moved
  const asset = { assetId: media.assetId }
  return media.kind === 'image'
    ? { ...shared, kind: 'image', image: asset }
    : { ...shared, kind: 'gif', wrap, gif: asset, ...(speed !== undefined && { speed }) }
}

/**
 * The clip showing its content from the start. Effects and keyframes stand in content time, so they
 * move along and stay where they were on the timeline.
 */
function fromStart<Framed extends FramedClip>(
  clip: Framed,
  crop: Crop | undefined,
  paceChange = 1,
): Framed {
  const shift = (ticks: Tick) => Math.round((ticks - clip.contentInTicks) / paceChange)
  const effects = clip.effects?.map(({ effect, fromTicks, toTicks }) => ({
    effect: retimeEffect(effect, shift),
    fromTicks: shift(fromTicks),
    toTicks: shift(toTicks),
  }))
  const animation = clip.animation && retimeTracks(clip.animation, shift)
  return mergeFields<FramedClip>(clip, { contentInTicks: 0, crop, effects, animation }) as Framed
}

/** The crop with which a picture fills a box; a box without area has none. */
function fillingCrop(box: Transform, picture: { width: number; height: number }): Crop | undefined {
  if (box.width === 0 || box.height === 0) return undefined
  const ratio = box.width / box.height / (picture.width / picture.height)
  const side = ratio < 1 ? (1 - ratio) / 2 : 0
  const edge = ratio < 1 ? 0 : (1 - 1 / ratio) / 2
  return { left: side, top: edge, right: side, bottom: edge }
}
