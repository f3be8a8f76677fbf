/*
 * Works out what the selection offers for editing in Lottie clips: a palette, texts and an icon. A
 * single clip reports whatever it has, while a group names one member for the texts and one for
 * the icon. Texts and icon are read from the animation data opened in the editor, so they are
 * missing until the media is open. The result is computed on demand, with only the texts read from
 * the animation cached.
 */
import { type GroupItem, type LottieClip, type Palette, walkItems } from '@kavrix/editor-document'
import { fieldOf, isRecord, LottieLayerTree, recordsOf } from '@kavrix/engine/lottie-document'

import { type EditorHost, singleSelectedItem } from '../../host/index.ts'

type Host = Pick<EditorHost, 'project' | 'selection' | 'editor'>

/** The text layers that say the same, and are edited together. */
type LottieTextGroup = { value: string; paths: string[] }

type LottieEditTargets = {
  palette?: { palette: Palette | undefined } & (
    | { kind: 'project' }
    | { kind: 'group'; groupId: string }
  )
  text?: { clip: LottieClip; fields: LottieTextGroup[] }
  icon?: LottieClip
}

/**
 * Keyed weakly by the animation object, so an entry can go when the object does. It holds the
 * animation's own texts without overrides, which belong to a clip and may differ between clips
 * that share the data.
 */
const lottieTextCache = new WeakMap<object, ReadonlyMap<string, string>>()

export function lottieEditTargets(host: Host): LottieEditTargets {
  const item = singleSelectedItem(host)?.item
  if (item?.kind === 'group') return groupTargetsOf(host, item)
  if (item?.kind !== 'lottie') return {}
  const fields = lottieTextFields(host, item)
  return {
    palette: { kind: 'project', palette: host.project.palette },
    ...(fields.length > 0 && { text: { clip: item, fields } }),
    ...(lottieHasIcon(host, item) && { icon: item }),
  }
}

export function openLottieData({ editor }: Host, { lottie }: LottieClip): object | undefined {
  const opened = editor?.getMedia().get(lottie.assetId)
  return opened && 'data' in opened && isRecord(opened.data) ? opened.data : undefined
}

/**
 * The `icon_` marker in the asset id is also what the swap looks for in property paths.
 */
export function iconAssetOf(data: unknown) {
  const assets = recordsOf(fieldOf(data, 'assets'))
  return assets.find(({ id }) => typeof id === 'string' && id.includes('icon_'))
}

/** A group offers what some, but not all, of its members have. */
function groupTargetsOf(host: Host, group: GroupItem): LottieEditTargets {
  // Nested groups are flattened: their members count, the groups themselves do not.
  const members = [...walkItems(group.children)].flatMap(({ item }) =>
    item.kind === 'group' ? [] : [item],
  )
  // With three members, two Lotties yield the first of them, but three yield undefined, as does an
  // empty list.
  const firstOfSome = (clips: LottieClip[]) =>
    clips.length < members.length ? clips[0] : undefined
  const lotties = members.filter((item) => item.kind === 'lottie')
  const icon = firstOfSome(lotties.filter((clip) => lottieHasIcon(host, clip)))
  const worded = firstOfSome(lotties.filter((clip) => lottieTextFields(host, clip).length > 0))
  // The group's own palette comes before the project's.
  const palette = group.palette ?? host.project.palette
  return {
    ...(firstOfSome(lotties) && { palette: { kind: 'group', groupId: group.id, palette } }),
    ...(worded && { text: { clip: worded, fields: lottieTextFields(host, worded) } }),
    ...(icon && { icon }),
  }
}

function lottieHasIcon(host: Host, clip: LottieClip): boolean {
  return iconAssetOf(openLottieData(host, clip)) !== undefined
}

function ownTextsOf(data: object): Map<string, string> {
  const { properties } = LottieLayerTree.generatePropertiesFromLottie(data)
  const texts = properties.filter(({ type }) => type === 'text')
  return new Map(texts.map(({ path, value }) => [path, String(value ?? '')]))
}

function lottieTextFields(host: Host, clip: LottieClip): LottieTextGroup[] {
  const data = openLottieData(host, clip)
  if (!data) return []
  const texts = lottieTextCache.get(data) ?? ownTextsOf(data)
  lottieTextCache.set(data, texts)
  const retyped = clip.overrides?.filter((override) => override.kind === 'text') ?? []
  // An override wins even when its text is empty, since `??` passes over only null and undefined.
  // The `!` holds because the paths asked for are the keys of `texts`.
  const valueAt = (path: string) =>
    retyped.find((override) => override.path === path)?.value ?? texts.get(path)!
  // Grouped by the present wording, not the original: if two layers say "Hi" and a third is
  // retyped from "Yo" to "Hi", one field with three paths remains.
  return [...Map.groupBy(texts.keys(), valueAt)].map(([value, paths]) => ({ value, paths }))
}
