/*
 * Carries a change of palette over to Lottie backdrops, which hold their colours as text. The
 * slots that differ between two palettes become pairs of old and new colours, and these are
 * applied to a backdrop, a clip or the children of a group. The edits for a project and for a
 * group choose which two palettes to compare and parse the result. Items without a change come
 * back as the same object, which the callers rely on to tell whether anything changed.
 */
import { expandHexColor, type Palette } from '../colour/index.ts'
import { parseComposition } from '../composition/index.ts'
import { locateItem } from '../evaluation/index.ts'
import {
  type Backdrop,
  type Composition,
  type GroupChild,
  type TimelineItem,
  mapLayers,
} from '../items/index.ts'
import { expectUnlocked } from './find-item.ts'
import { replaceLayerItems } from './map-items.ts'
import { mergeFields } from './merge-fields.ts'

/**
 * Replaces the colours that equal an old one by the new one in the same place. Other colours of a
 * project name palette slots and follow by themselves; animations hold theirs as text.
 */
export function remapHexColors(
  colors: readonly string[],
  oldColors: readonly string[],
  newColors: readonly (string | undefined)[],
): string[] {
  // Keys are in expanded form, so spellings that expand alike match each other. If two slots had
  // the same old colour, the later one decides the new colour.
  const replacements = new Map<string, string>()
  for (const [index, oldColor] of oldColors.entries()) {
    const expanded = expandHexColor(oldColor)
    const newColor = newColors[index]
    if (expanded && newColor !== undefined) replacements.set(expanded, newColor)
  }
  // Each colour is looked up once in the finished map, so two colours can trade places without one
  // being replaced twice.
  return colors.map((color) => {
    const expanded = expandHexColor(color)
    // A nine-character colour that ends in 00 has no opacity and stays as it is, even if it equals
    // an old colour.
    const isTransparent = expanded?.length === 9 && expanded.endsWith('00')
    return expanded && !isTransparent ? (replacements.get(expanded) ?? color) : color
  })
}

export function remapLottiePalette<Filling extends Backdrop>(
  backdrop: Filling,
  oldPalette: Palette | undefined,
  newPalette: Palette | undefined,
): Filling {
  if (backdrop.kind !== 'lottie' || !backdrop.palette || !oldPalette || !newPalette) return backdrop
  // Unchanged slots must stay out: if two slots were both red and only the first turned blue, the
  // second would map red back to red and undo the change. A slot that the new palette lacks counts
  // as unchanged too.
  const changedSlots = Object.keys(oldPalette.slots).filter((slot) => {
    const color = newPalette.slots[slot]
    return color !== undefined && color !== oldPalette.slots[slot]
  })
  if (changedSlots.length === 0) return backdrop
  const { slots } = backdrop.palette
  const colors = remapHexColors(
    Object.values(slots),
    changedSlots.map((slot) => oldPalette.slots[slot]!),
    changedSlots.map((slot) => newPalette.slots[slot]),
  )
  // The remapped colours keep their order and number, so the index leads each one back to its
  // slot.
  const remapped = Object.fromEntries(
    Object.keys(slots).map((slot, index) => [slot, colors[index]!]),
  )
  return { ...backdrop, palette: { ...backdrop.palette, slots: remapped } }
}

/** A group with a palette of its own keeps its colours. */
export function recolourClip<Item extends TimelineItem>(
  item: Item,
  oldPalette: Palette | undefined,
  newPalette: Palette | undefined,
): Item {
  if (item.kind === 'group') {
    if (item.palette) return item
    const children = item.children.map((child) => recolourClip(child, oldPalette, newPalette))
    // Returning the same group when no child changed lets this comparison also hold for a group
    // around it.
    return children.every((child, index) => child === item.children[index])
      ? item
      : { ...item, children }
  }
  if (!('backdrop' in item) || !item.backdrop) return item
  const backdrop = remapLottiePalette(item.backdrop, oldPalette, newPalette)
  return backdrop === item.backdrop ? item : { ...item, backdrop }
}

/** Gives the project another palette; what followed the old one follows the new one. */
export function recolourProject(project: Composition, palette: Palette): Composition {
  const recoloured = mapLayers(project, (layer) => ({
    ...layer,
    clips: layer.clips.map((item) => recolourClip(item, project.palette, palette)),
  }))
  const { backdrop } = project.timeline
  // The backdrop of the timeline belongs to no row, so the pass over the layers does not reach it.
  const timeline = backdrop
    ? {
        ...recoloured.timeline,
        backdrop: remapLottiePalette(backdrop, project.palette, palette),
      }
    : recoloured.timeline
  return parseComposition({ ...recoloured, palette, timeline })
}

/** Gives a group a palette of its own, or lets it follow the one around it again. */
export function setGroupPalette(
  project: Composition,
  groupId: string,
  palette: Palette | undefined,
): Composition {
  const located = locateItem(project, groupId)
  if (located?.item.kind !== 'group') throw new Error(`Missing group ${groupId}`)
  const { layer, root } = located
  expectUnlocked(layer)
  // Walks down from the root with the palette in force at each level, since a group without its
  // own takes that of the nearest group around it, or else the project's.
  const visit = (item: TimelineItem, enclosing: Palette | undefined): TimelineItem => {
    if (item.kind !== 'group') return item
    const current = item.palette ?? enclosing
    if (item.id === groupId) {
      const next = palette ?? enclosing
      // The children are recoloured one by one because recolourClip would skip the group itself if
      // it has a palette. When a group gives up its palette, they go from that one to the
      // enclosing one, and mergeFields then removes the field.
      const children = item.children.map((child) => recolourClip(child, current, next))
      return mergeFields(item, { children, palette })
    }
    const children = item.children.map((child) => visit(child, current) as GroupChild)
    return children.every((child, index) => child === item.children[index])
      ? item
      : { ...item, children }
  }
  const clips = layer.clips.with(layer.clips.indexOf(root), visit(root, project.palette))
  return parseComposition(replaceLayerItems(project, layer.id, clips))
}
