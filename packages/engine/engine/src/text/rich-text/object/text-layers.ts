import { Container } from '../../../scene-graph/index.ts'
import { unionOfRects } from '../../backgrounds/index.ts'
import type { EffectExtents } from '../layout/effect-extents.ts'
import type { RichTextLayout, RichTextLayoutRequest } from '../layout/layout-rich-text.ts'
import { TRANSPARENT_PAINT, WHITE_TINT } from '../style/fill-tint.ts'
import { resolveGlowPlan } from '../style/glow-plan.ts'
import { gradientShareOf, gradientSpecOf, isGradientFill } from '../style/gradient-projection.ts'
import { fontSizeOf, type RichTextStyle } from '../style/rich-text-style.ts'
import { shadowStrengthOf, stackGlowPasses, stackShadowPasses } from '../units/stacked-passes.ts'
import { TextPiece } from '../units/text-piece.ts'
import { type TextUnit, type UnitLayer, unitsOf } from '../units/text-unit.ts'
import { glyphBoxIn } from '../units/unit-boxes.ts'

/**
 * The same units up to four times, from the bottom: the glow; the back, which alone has shadows
 * and is the one that animations move; the strokes; the fills. So every shadow lies under every
 * stroke, and no stroke covers the fill of a neighbour.
 */
export type TextLayers = {
  glow?: UnitLayer
  back: RichTextLayout
  stroke?: UnitLayer
  fill?: UnitLayer
}

export const STROKE_LAYER_VALUES = { dropShadowAlpha: 0 }
export const FILL_LAYER_VALUES = { dropShadowAlpha: 0, stroke: TRANSPARENT_PAINT }

type LayerSettings = Pick<RichTextLayoutRequest, 'fillTint' | 'drawDecorations'>

export function buildLayers(
  layout: (settings: LayerSettings) => RichTextLayout,
  block: RichTextStyle,
  extents: EffectExtents,
  neutralFill: boolean,
): TextLayers {
  const top = layout({ fillTint: neutralFill ? 'neutralize' : 'off', drawDecorations: true })
  const layers: TextLayers = { back: top }
  if (extents.strokeThicknessPx > 0 || extents.hasShadow) {
    layers.back = layout({ fillTint: neutralFill ? 'stamp' : 'off', drawDecorations: false })
    layers.stroke = layout({ drawDecorations: false })
    layers.fill = top
    const [strokes, fills] = [glyphsOf(layers.stroke), glyphsOf(top)]
    // The pieces of a run still share one style.
    for (const style of stylesOf(strokes)) Object.assign(style, STROKE_LAYER_VALUES)
    for (const style of stylesOf(fills)) Object.assign(style, FILL_LAYER_VALUES)
    glyphsOf(layers.back).forEach(
      (piece, index) => (piece.layers = [strokes[index]!, fills[index]!]),
    )
  }
  if (extents.glowRadiusPx > 0) {
    layers.glow = layout({ drawDecorations: false })
    const auras = glyphsOf(layers.glow)
    for (const aura of auras) turnIntoAura(aura, block)
    glyphsOf(layers.back).forEach((piece, index) => (piece.glowTwin = auras[index]))
  }
  return layers
}

/** What the text shows, bottom to top. */
export function layerRootsOf({ glow, back, stroke, fill }: TextLayers): Container[] {
  const rootOf = ({ lines }: UnitLayer) => {
    const root = new Container()
    for (const line of lines) root.addChild(line)
    return root
  }
  const glyphs = stroke && fill ? [back, stroke, fill].map(rootOf) : back.lines
  return glow ? [rootOf(glow), ...glyphs] : glyphs
}

/** The chars of a layer, or in word mode its words. */
export function glyphsOf({ chars, words }: UnitLayer): TextPiece[] {
  return chars.length > 0 ? chars : words.filter((word) => word instanceof TextPiece)
}

export function stackPasses({ back, glow }: TextLayers, block: RichTextStyle): void {
  for (const piece of glyphsOf(back)) stackShadowPasses(piece, shadowStrengthOf(piece, block))
  if (glow) glyphsOf(glow).forEach(stackGlowPasses)
}

/** Lets each gradient span all the glyphs that share it, across runs and lines. */
export function spreadGradients(text: Container, glyphs: readonly TextPiece[]): void {
  const groups = Map.groupBy(
    glyphs.filter(({ style }) => isGradientFill(style.fill)),
    ({ style }) => JSON.stringify([style.fill, style.fillGradientStops, gradientSpecOf(style)]),
  )
  for (const group of groups.values()) {
    const boxes = group.map((glyph) => glyphBoxIn(text, glyph))
    const groupBox = unionOfRects(boxes)!
    group.forEach((glyph, index) => {
      const share = gradientShareOf(glyph.style, boxes[index]!, groupBox)
      for (const piece of [glyph, ...(glyph.layers ?? [])]) Object.assign(piece.style, share)
    })
  }
}

/** Brings every twin to where its unit of the back layer stands. */
export function syncLayers({ glow, back, stroke, fill }: TextLayers, neutralFill: boolean): void {
  const units = unitsOf(back)
  for (const layer of [stroke, fill, glow]) {
    if (layer) unitsOf(layer).forEach((twin, index) => follow(twin, units[index]!))
  }
  if (neutralFill) return
  for (const piece of glyphsOf(back)) for (const twin of piece.layers ?? []) twin.tint = piece.tint
}

/** The back layer keeps its real colours, so its tint belongs on the white fill above. */
export function handOffTints(back: UnitLayer): void {
  for (const piece of glyphsOf(back)) {
    if (!piece.layers) continue
    piece.layers[1].tint = piece.tint
    piece.tint = WHITE_TINT
  }
}

function follow(twin: TextUnit, unit: TextUnit): void {
  const isPiece = twin instanceof TextPiece && unit instanceof TextPiece
  const shift = isPiece ? twin.shadowComp - unit.shadowComp : 0
  twin.position.set(unit.x + shift, unit.y + shift)
  twin.scale.copyFrom(unit.scale)
  twin.skew.copyFrom(unit.skew)
  twin.rotation = unit.rotation
  twin.alpha = unit.alpha * (isPiece ? twin.glowAlpha : 1)
  twin.visible = unit.visible
  twin.filters = unit.filters
}

/** An invisible glyph whose blurred shadow is the glow. */
function turnIntoAura(piece: TextPiece, block: RichTextStyle): void {
  const plan = resolveGlowPlan(piece.style, block, fontSizeOf(piece.style))
  piece.glowPlan = plan
  piece.renderable = plan !== undefined
  if (!plan) return
  Object.assign(piece.style, {
    fill: TRANSPARENT_PAINT,
    stroke: TRANSPARENT_PAINT,
    dropShadow: true,
    dropShadowAngle: 0,
    dropShadowDistance: 0,
    dropShadowBlur: plan.radiusPx,
    dropShadowColor: plan.color,
    dropShadowAlpha: 1,
  })
}

function stylesOf(pieces: readonly TextPiece[]): Set<RichTextStyle> {
  return new Set(pieces.map((piece) => piece.style))
}
