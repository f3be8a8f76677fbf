/*
 * Plans what lies behind the items of a frame: the project's backdrop first, then those of the
 * scenes that are inside their own span. A backdrop becomes a paint, a covering source or a
 * reference to the scene that is to be blurred. The blurred kind is finished in a second step,
 * once the size of the scene's picture is known. Shaders that are needed are registered on the
 * shared planning context along the way.
 */
import {
  type Backdrop,
  compositionDurationTicks,
  type EffectShader,
  isFramedClip,
  type Tick,
  wrapContentTicks,
} from '@kavrix/editor-document'

import type { Size } from '../../compositor/index.ts'
import { frameIndexAtTicks } from '../../containers/index.ts'
import { isOpenedVideo, type OpenedMedia } from '../../opening/index.ts'
import { activeEffectOf, totalPaddingOf } from './active-effects.ts'
import { evaluateClipPose, ownerPlacement } from './clip-pose.ts'
import type { BlurredBackdrop, PlanBackdrop, PlanItem, PlannedClip } from './frame-plan.ts'
import { gifFrameIndex, loopAt, planSource, type SourceUse } from './plan-source.ts'
import { isInsideOwnSpan } from './plan-transitions.ts'
import { addEffectShader, findAsset, type PlanningContext, sourceKey } from './planning-context.ts'
import { isPicture } from './project-media.ts'
import { coverScale, displayBoxOf, sourceWindowOfPlacements } from './scales.ts'
import type { PictureDemand } from './source-demand.ts'

const blurAlong = (direction: [number, number], radius: number): EffectShader => ({
  type: 'background_blur',
  blur_radius: radius,
  direction,
})

function loopingDemandOf(
  key: string,
  asset: OpenedMedia,
  elapsed: Tick,
  viewOf: SourceUse['viewOf'],
): PictureDemand {
  // Called only for videos and gifs, so that a still image needs no duration.
  const loopedTicks = (): Tick => {
    const ticks = wrapContentTicks(elapsed, asset.durationTicks, 'repeat')
    if (ticks === undefined) throw new Error(`Backdrop ${key} media has no duration`)
    return ticks
  }
  if (isOpenedVideo(asset)) {
    const sourceFrameNumber = frameIndexAtTicks(asset, loopedTicks())
    const loop = loopAt(elapsed, asset)
    return { kind: 'video', key, asset, sourceFrameNumber, loop, ...viewOf(asset.video) }
  }
  if (!isPicture(asset)) throw new Error(`Backdrop ${key} requires visual media`)
  const sourceFrameNumber = asset.kind === 'gif' ? gifFrameIndex(asset, loopedTicks()) : 0
  return { kind: 'image', key, asset, sourceFrameNumber, ...viewOf(asset) }
}

function planCoverSource(
  context: PlanningContext,
  backdrop: Extract<Backdrop, { kind: 'media' | 'lottie' }>,
  scene: PlannedClip | undefined,
  factor: number,
): PictureDemand | undefined {
  const { project, timeTicks } = context
  // Without a scene the backdrop belongs to the project and its time counts from 0; otherwise it
  // counts from the start of the scene.
  const owner = scene?.id ?? 'project'
  const key = sourceKey('backdrop', owner)
  const startTicks = scene?.startTicks ?? 0
  // A function, because scale and window depend on the size of the medium, which is not known
  // before the asset is found.
  const viewOf: SourceUse['viewOf'] = (size) => ({
    scale: coverScale(project.display, size, factor),
    window: sourceWindowOfPlacements(
      [ownerPlacement(displayBoxOf(project.display))],
      'cover',
      size,
    ),
  })
  if (backdrop.kind === 'media') {
    const asset = findAsset(context, backdrop.assetId, owner)
    return asset && loopingDemandOf(key, asset, timeTicks - startTicks, viewOf)
  }
  return planSource(context, {
    ...backdrop,
    key,
    id: key,
    mode: 'clip',
    startTicks,
    durationTicks: scene?.clip?.durationTicks ?? compositionDurationTicks(project),
    contentInTicks: backdrop.contentInTicks ?? 0,
    wrap: 'repeat',
    palette: backdrop.palette?.slots ?? scene?.palette ?? project.palette?.slots,
    viewOf,
  })
}

function planBackdrop(
  context: PlanningContext,
  backdrop: Backdrop | undefined,
  scene: PlannedClip | undefined,
  factor: number,
): PlanBackdrop | undefined {
  if (!backdrop) return undefined
  if (backdrop.kind === 'paint') {
    return { ...backdrop, palette: scene?.palette ?? context.project.palette?.slots }
  }
  if (backdrop.kind === 'blurredSelf') {
    // Needs a scene that has a source, so as the project's own backdrop this kind gives nothing.
    if (!scene?.source) return undefined
    // The later blur has two passes, but they differ only in their direction parameter, so one of
    // them is registered here.
    addEffectShader(context, blurAlong([1, 0], backdrop.radius))
    return { kind: 'blurred', of: scene, radius: backdrop.radius }
  }
  const source = planCoverSource(context, backdrop, scene, factor)
  return source && { kind: 'cover', source }
}

/**
 * Both sides of a transition count as scenes. Groups, adjustments and captions yield none, so a
 * clip inside a group brings no backdrop.
 */
const scenesOf = (item: PlanItem): PlannedClip[] => {
  if (item.kind === 'transition') return [item.from, item.to]
  return item.kind === 'clip' ? [item] : []
}

const ownBackdropOf = ({ clip }: PlannedClip): Backdrop | undefined =>
  clip && clip.kind !== 'text' && !clip.hidden ? clip.backdrop : undefined

export function planBackdrops(
  context: PlanningContext,
  items: readonly PlanItem[],
  factor: number,
): PlanBackdrop[] {
  const scenes = items.flatMap(scenesOf).filter(isInsideOwnSpan)
  // Order is kept: the project's backdrop, then the scenes in item order, with those that gave
  // nothing removed.
  return [
    planBackdrop(context, context.project.timeline.backdrop, undefined, factor),
    ...scenes.map((scene) => planBackdrop(context, ownBackdropOf(scene), scene, factor)),
  ].filter((backdrop) => backdrop !== undefined)
}

/** The scene once more, covering the display and blurred; known only with its picture's size. */
export function planBlurredBackdrop(
  { of: scene, radius }: BlurredBackdrop,
  picture: Size,
  display: Size,
): PlannedClip {
  if (!scene.clip) throw new Error(`Blurred backdrop of ${scene.id} draws no clip`)
  // The larger ratio makes the picture cover the display. A picture of 1000 by 1000 on a display
  // of 1600 by 900 gives max(1.6, 0.9) = 1.6.
  const scale = Math.max(display.width / picture.width, display.height / picture.height)
  const left = Math.max(0, (1 - display.width / scale / picture.width) / 2)
  // In that example 900 / 1.6 = 562.5 rows of the picture are visible, so (1 - 0.5625) / 2 =
  // 0.21875 is cropped at the top and as much at the bottom, while left is 0.
  const top = Math.max(0, (1 - display.height / scale / picture.height) / 2)
  const box = displayBoxOf(display)
  // A framed clip fills the display box and crops the surplus. Other clips cannot be cropped, so
  // their box grows past the display, to 1600 by 1600 in the example.
  const placement = isFramedClip(scene.clip)
    ? ownerPlacement(box, { crop: { left, top, right: left, bottom: top } })
    : ownerPlacement({ ...box, width: picture.width * scale, height: picture.height * scale })
  const clip = { ...scene.clip, transform: placement.transform, opacity: 1 }
  // The pose is evaluated again because the transform is new; the animations of the clip still act
  // on it.
  const pose = evaluateClipPose(clip, scene.elapsedTicks, scene.contentTicks)
  const blurs = [blurAlong([1, 0], radius), blurAlong([0, 1], radius)]
  // The scene's own effects come first, so the blur works on the picture with them applied, along
  // one axis and then the other.
  const effects = [
    ...scene.effects,
    ...blurs.map((shader) => ({ ...activeEffectOf({ shader }, 0), isEdgeToEdge: true })),
  ]
  // Source, tables and times are taken over from the scene; its overlays are not drawn again.
  return {
    ...scene,
    clip,
    placements: [{ ...placement, pose }],
    overlays: [],
    effects,
    padding: totalPaddingOf(effects),
  }
}
