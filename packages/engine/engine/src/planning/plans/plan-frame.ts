/*
 * Builds the complete plan of one frame: what to draw from bottom to top, and which sources,
 * shaders and assets that takes. planFrame makes a single context and hands it to every planner,
 * which add shaders, demands and missing assets to it. Rows are planned first, since backdrops are
 * derived from their items, and captions last. The demands are put together at the end from that
 * context and from the planned items, so planning must be finished by then.
 */
import {
  type Composition,
  itemDurationTicks,
  type Layer,
  parseCssColor,
  type Rgba,
  rowMomentsAt,
  type Tick,
} from '@kavrix/editor-document'

import { textContentBounds } from '../../text/clips/index.ts'
import type { FramePlan, PlanItem, PlannedClip } from './frame-plan.ts'
import { planBackdrops } from './plan-backdrops.ts'
import { planCaptions } from './plan-captions.ts'
import { planRowEffect, planVisualItem } from './plan-row-item.ts'
import { planTransition, planTransitionOverlay, transitionsAt } from './plan-transitions.ts'
import type { ItemScope, PlanningContext } from './planning-context.ts'
import type { MediaMap } from './project-media.ts'
import { OVERSAMPLING, renderScaleOf } from './scales.ts'
import type { SourceDemand } from './source-demand.ts'
import type { MeasureText } from './text-input.ts'

type PlannedRow = {
  items: PlanItem[]
  /** Overlays of its transitions that lie above everything, the captions included. */
  topOverlays: PlannedClip[]
}

/**
 * Plans the items of a layer at this time, with clips in a running transition replaced by that
 * transition.
 */
function planRow(context: PlanningContext, layer: Layer, scope: ItemScope): PlannedRow {
  const { timeTicks } = context
  const { id: layerId } = layer
  const moments = rowMomentsAt(layer, timeTicks)
  const running = transitionsAt(moments, timeTicks)
  const items: PlanItem[] = []
  for (const { item } of moments) {
    const { startTicks } = item
    // Moments can hold items outside their own time, which transitions and captions need but plain
    // drawing does not.
    if (timeTicks < startTicks || timeTicks >= startTicks + itemDurationTicks(item)) continue
    // The transition draws both of its clips itself, so planning them here as well would show them
    // twice.
    if (running.some(({ from, to }) => from === item || to === item)) continue
    const planned =
      item.kind === 'effect'
        ? planRowEffect(context, item, layerId, scope.factor)
        : planVisualItem(context, item, startTicks, { ...scope, layerId })
    if (planned) items.push(planned)
  }
  items.push(...running.map((one) => planTransition(context, one, layerId, scope)))
  const topOverlays: PlannedClip[] = []
  for (const one of running) {
    const overlay = planTransitionOverlay(context, one, scope.factor)
    // A "top" overlay leaves the row, so that the frame can draw it after everything else.
    if (overlay) (one.transition.overlay?.placement === 'top' ? topOverlays : items).push(overlay)
  }
  return { items, topOverlays }
}

/**
 * Collects the sources of an item and of what it contains. Glyph masks are not found here; they
 * are already among the context's demands.
 */
function demandsOf(item: PlanItem): SourceDemand[] {
  switch (item.kind) {
    case 'clip':
      return [
        ...(item.source ? [item.source] : []),
        ...item.overlays.flatMap(demandsOf),
        ...item.tables.map(({ table }) => table),
      ]
    case 'group':
      return item.children.flatMap(demandsOf)
    case 'adjustment':
      return item.overlay ? demandsOf(item.overlay) : []
    case 'transition':
      return [item.from, item.to].flatMap(demandsOf)
    case 'captions':
      return item.captions.map(({ source }) => source)
  }
}

/**
 * Half-transparent red, (1, 0, 0, 0.5), becomes (0.5, 0, 0, 0.5).
 */
function premultiplied([red, green, blue, alpha]: Rgba): Rgba {
  return [red * alpha, green * alpha, blue * alpha, alpha]
}

const itemsOf = (rows: readonly PlannedRow[]): PlanItem[] => rows.flatMap(({ items }) => items)

/** `screenScale` is the device pixels per display unit of the largest view of the frame. */
export function planFrame(
  project: Composition,
  media: MediaMap,
  timeTicks: Tick,
  measureText: MeasureText = (input) => textContentBounds(undefined, input),
  screenScale = 1,
): FramePlan {
  const { display, timeline, palette } = project
  const context: PlanningContext = {
    project,
    media,
    timeTicks,
    measureText,
    renderScale: renderScaleOf(display, screenScale),
    shaders: { effects: new Map(), transitions: new Set(), lut: false },
    demands: [],
    missing: [],
  }
  // The factor turns display units into the pixels that sources are sized for, so a larger view
  // asks for larger sources.
  const scope = { factor: OVERSAMPLING * screenScale, palette: palette?.slots }
  const planRows = (layers: readonly Layer[] = []): PlannedRow[] =>
    layers.filter(({ hidden }) => !hidden).map((layer) => planRow(context, layer, scope))
  const below = planRows(timeline.layers)
  const above = planRows(timeline.layersAboveCaptions)
  const rows = [...below, ...above]
  const backdrops = planBackdrops(context, itemsOf(rows), scope.factor)
  const captions = planCaptions(context)
  // The captions form one item between the two sets of layers, and none at all when no caption
  // shows.
  const captionItems: PlanItem[] = captions.length > 0 ? [{ kind: 'captions', captions }] : []
  return {
    timeTicks,
    renderScale: context.renderScale,
    background: premultiplied(parseCssColor(display.backgroundColor)),
    backdrops,
    items: [
      ...itemsOf(below),
      ...captionItems,
      ...itemsOf(above),
      ...rows.flatMap(({ topOverlays }) => topOverlays),
    ],
    demands: [
      ...context.demands,
      ...rows.flatMap(({ items, topOverlays }) => [...items, ...topOverlays]).flatMap(demandsOf),
      ...backdrops.flatMap((backdrop) => (backdrop.kind === 'cover' ? [backdrop.source] : [])),
      ...captionItems.flatMap(demandsOf),
    ],
    shaders: context.shaders,
    missing: context.missing,
  }
}
