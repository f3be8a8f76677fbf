/*
 * Draws planned clips onto a surface, one placement after another. Each placement's picture is
 * held in a texture chain whose current texture the steps replace in turn: filters or mask, then
 * animation blur, then the final quad. A filtered or masked clip gets its framing inside a work
 * area and is then drawn without it; any other clip is framed in the final quad. Overlays go back
 * through the same entry point as clips of their own.
 */
import {
  type BlendMode,
  blurTexture,
  type CompositorTexture,
  drawClipGeometry,
  drawQuad,
  type QuadBlend,
  renderComposite,
  requestPicture,
  type Size,
} from '../../compositor/index.ts'
import { applyColourLookup, applyEffectChain } from '../../effects/index.ts'
import { ownerPlacement, type Placement, type PlannedClip } from '../plans/index.ts'
import type { VisualSource } from '../sources/index.ts'
import { maskPicture } from './mask-picture.ts'
import {
  effectAreaOf,
  isFiltered,
  type PlacedPicture,
  placePicture,
  reachOf,
  shownPartOf,
  type WorkArea,
} from './placed-picture.ts'
import {
  affordableUnits,
  type FrameDrawing,
  type Surface,
  type TextureChain,
  wholePixels,
  withComposite,
  withTextureChain,
} from './surface.ts'

/** One placement of one clip on its way through the passes. */
type ClipDraw = FrameDrawing & {
  item: PlannedClip
  placement: Placement
  picture: PlacedPicture
  chain: TextureChain
}

/**
 * Picks the pixel size at which a clip is filtered or masked. Effects and text have their own
 * rules; otherwise the density is limited by the whole picture, not just the part shown. A 400 ×
 * 200 box showing half the picture's width counts as 800 long, and if 2 units are granted, the
 * area is 800 × 400 pixels.
 */
function workAreaOf({ compositor, item, picture, placement }: ClipDraw, units: number): WorkArea {
  if (item.effects.length > 0) return effectAreaOf(compositor, item, picture)
  if (picture.isText) return { pixels: picture.cropped, padding: 0, units }
  const { width, height } = placement.transform
  const shown = shownPartOf(item, picture)
  const length = Math.max(width / shown.width, height / shown.height)
  const boxUnits = affordableUnits(compositor, length, units)
  const pixels = { width: wholePixels(width * boxUnits), height: wholePixels(height * boxUnits) }
  return { pixels, padding: 0, units: boxUnits }
}

/** A work area may be larger than the box; the stroke must come out as wide as without effects. */
function placementIn({ pixels, units }: WorkArea, placement: Placement): Placement {
  const { framing, transform } = placement
  if (!framing.stroke) return placement
  // A 100 × 100 box in a 400 × 400 area at 2 units is drawn 200 wide and later shrunk to half. A
  // stroke of 10 therefore becomes 10 × 4 / 2 = 20 here, and ends up 10 wide again.
  const areaRatio = (pixels.width * pixels.height) / (transform.width * transform.height)
  const width = (framing.stroke.width * Math.sqrt(areaRatio)) / units
  return { ...placement, framing: { ...framing, stroke: { ...framing.stroke, width } } }
}

function drawFramed(draw: ClipDraw, target: CompositorTexture, area: WorkArea): void {
  const { compositor, item, picture, chain } = draw
  const { pixels, units } = area
  const placement = placementIn(area, draw.placement)
  const masked = maskedOf({ ...draw, placement }, pixels, units)
  if (masked) chain.replace(masked)
  const { width, height } = masked ?? pixels
  const quad = { target, units, width: width / units, height: height / units, blend: false }
  // The mask step was already given the placement, framing included, and the visible window, so
  // its result is copied as a plain quad. Applying them here too would crop and frame the picture
  // twice.
  if (masked) return drawQuad(compositor, masked, quad)
  const source = { sourceWindow: picture.visible, flipY: picture.isText }
  const options = { ...quad, ...source, geometryReflection: placement.transform }
  drawClipGeometry(compositor, chain.current, placement.framing, options, item.palette)
}

function maskedOf(draw: ClipDraw, pixels: Size, units: number): CompositorTexture | undefined {
  const { compositor, item, placement, picture, chain } = draw
  const { mask, palette } = item
  const { visible } = picture
  if (!mask) return undefined
  return maskPicture(compositor, chain.current, {
    mask,
    placement,
    visible,
    pixels,
    units,
    palette,
  })
}

function applyTables({ compositor, sources, item, chain }: ClipDraw): void {
  // Tables build on each other: every lookup is applied to the result of the one before, so their
  // order matters. The lookup texture lives in a nested chain, apart from the clip's own.
  for (const { table, intensity } of item.tables) {
    const source = sources.get(table.key)
    if (source?.kind !== 'picture') throw new Error(`Missing LUT source for ${item.id}`)
    withTextureChain(compositor, requestPicture(compositor, source), ({ current: lookup }) =>
      chain.replace(applyColourLookup(compositor, chain.current, lookup, intensity)),
    )
  }
}

/** Framing and opacity, then the colour tables, then the effects. */
function filterPicture(draw: ClipDraw, area: WorkArea): void {
  const { compositor, display, item, placement, chain } = draw
  // The padding is added on both sides: 200 pixels with a padding of 16 make a texture 232 wide.
  const width = area.pixels.width + 2 * area.padding
  const height = area.pixels.height + 2 * area.padding
  const { opacity } = placement.pose
  // Opacity is applied to the framed picture as a whole, so picture and stroke fade as one. The
  // final quad then uses opacity 1 for filtered clips, or they would fade twice.
  const fade = (framed: CompositorTexture): CompositorTexture =>
    renderComposite(compositor, width, height, (target) =>
      drawQuad(compositor, framed, { target, opacity, blend: false }),
    )
  chain.replace(
    withComposite(compositor, { width, height }, (target) => drawFramed(draw, target, area), fade),
  )
  applyTables(draw)
  // The frame is centred on the origin, in pixels of the padded texture: a width of 232 starts at
  // -116.
  const frame = { x: -width / 2, y: -height / 2, width, height }
  for (const { shader, sliders, isEdgeToEdge } of item.effects) {
    chain.replace(
      applyEffectChain(
        compositor,
        compositor.shaderCatalogue,
        chain.current,
        shader.type,
        sliders,
        item.effectSeconds,
        display,
        frame,
        area.units,
        !isEdgeToEdge,
      ),
    )
  }
}

/** Colours what is there, and covers nothing where nothing is. */
const TINTS: Record<BlendMode, QuadBlend> = {
  normal: 'normal',
  add: 'brighten',
  screen: 'lighten',
  multiply: 'shade',
}

/**
 * Chooses the blends with which one texture is drawn in succession. On a surface that is not clear
 * the clip's own blend is enough. On a clear one an item without a clip only tints what is there,
 * while a multiplying clip is drawn twice: first to shade what is there, then behind it.
 */
function blendStepsOf({ blend = 'normal', clip }: PlannedClip, { isClear }: Surface): QuadBlend[] {
  if (!isClear) return [blend]
  const isOverlay = !clip
  if (isOverlay) return [TINTS[blend]]
  return blend === 'multiply' ? ['shade', 'behind'] : [blend]
}

function drawPlacement(draw: ClipDraw, surface: Surface): void {
  const { compositor, item, placement, picture, chain } = draw
  const { target, units, offsetX, offsetY } = surface
  const { pose, transform, framing } = placement
  const area = workAreaOf(draw, units)
  const isFramed = isFiltered(item) || item.mask !== undefined
  if (isFiltered(item)) filterPicture(draw, area)
  else if (item.mask) chain.replace(maskedOf(draw, area.pixels, area.units)!)
  if (pose.animationBlur > 0) {
    // The blur is given in the plan's units but runs on texture pixels. A blur of 4 becomes a
    // radius of 8 if the work area has 2 units; an untouched picture uses its own step.
    const radius = pose.animationBlur * (isFramed ? area.units : picture.step)
    chain.replace(blurTexture(compositor, chain.current, radius))
  }
  const { box } = picture
  const reach = reachOf(compositor, item, picture)
  // Pose scale and reach both enlarge the box: 100 wide at scale 1.5 with a reach of 1.2 gives
  // 180. The source window and the text flip are left out once the picture has been framed, since
  // that step has used them up.
  const quad = {
    target,
    units,
    x: box.x + offsetX,
    y: box.y + offsetY,
    width: box.width * pose.scaleX * reach.width,
    height: box.height * pose.scaleY * reach.height,
    rotation: pose.rotation,
    skewX: pose.skewX,
    skewY: pose.skewY,
    reflectX: transform.reflectX,
    reflectY: transform.reflectY,
    opacity: isFiltered(item) ? 1 : pose.opacity,
    ...(!isFramed && { sourceWindow: picture.visible, flipY: picture.isText }),
  }
  for (const blend of blendStepsOf(item, surface)) {
    const options = { ...quad, blend }
    drawClipGeometry(compositor, chain.current, isFramed ? {} : framing, options, item.palette)
  }
}

/**
 * An item may have no source at all, which means there is nothing to draw; a source that is named
 * but absent from the map is an error.
 */
export function sourceOfItem(
  { sources }: FrameDrawing,
  item: PlannedClip,
): VisualSource | undefined {
  const source = item.source && sources.get(item.source.key)
  if (item.source && !source) throw new Error(`Missing visual source for item ${item.id}`)
  return source
}

/** The overlays of a clip's effects lie on its own box, whatever its animations do. */
function drawOverlays(drawing: FrameDrawing, surface: Surface, item: PlannedClip): void {
  const owner = item.placements.find((placement) => placement.owner)
  if (!owner) return
  const placements = [ownerPlacement(owner.transform)]
  for (const overlay of item.overlays) drawPlanItem(drawing, surface, { ...overlay, placements })
}

export function drawPlanItem(drawing: FrameDrawing, surface: Surface, item: PlannedClip): void {
  const source = sourceOfItem(drawing, item)
  if (!source) return
  for (const placement of item.placements) {
    // An empty box is skipped before its size serves as a divisor further on; its overlays are
    // skipped with it.
    if (placement.transform.width === 0 || placement.transform.height === 0) continue
    const picture = placePicture(drawing, item, placement, source)
    withTextureChain(drawing.compositor, picture.request(), (chain) =>
      drawPlacement({ ...drawing, item, placement, picture, chain }, surface),
    )
    // Follows its owner directly, so later placements of the same clip come out on top of the
    // overlays.
    if (placement.owner) drawOverlays(drawing, surface, item)
  }
}
