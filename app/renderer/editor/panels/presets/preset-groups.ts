/*
 * Sorts presets into groups by category and turns a category key into a readable heading.
 */
import type { TFunction } from 'i18next'

import type { PresetItem } from './preset-items.ts'

/** The empty key is for presets without a category. */
export type PresetGroup<Preset> = { key: string; presets: Preset[] }

export function groupPresetsByCategory<Preset extends Pick<PresetItem, 'categories'>>(
  presets: readonly Preset[],
): PresetGroup<Preset>[] {
  const groups = new Map<string, Preset[]>()
  for (const preset of presets) {
    // Trimmed and deduplicated: [' blur', 'blur', ''] yields 'blur' alone.
    const keys = new Set(preset.categories?.map((key) => key.trim()).filter(Boolean))
    for (const key of keys.size > 0 ? keys : ['']) {
      groups.set(key, [...(groups.get(key) ?? []), preset])
    }
  }
  // The sort is stable, so the other groups keep the order in which they were first met.
  return Array.from(groups, ([key, presets]) => ({ key, presets })).sort(
    (a, b) => Number(a.key === '') - Number(b.key === ''),
  )
}

export function categoryLabelOf(t: TFunction<'editor'>, key: string): string {
  const labels: Record<string, string> = t('catalog_categories', { returnObjects: true })
  const name = key.replaceAll('-', '_')
  // 'light-leak' is looked up as 'light_leak'; without a label it reads 'Light leak'.
  if (Object.hasOwn(labels, name)) return labels[name]!
  const words = key.replace(/[-_]+/g, ' ').trim()
  return words.charAt(0).toUpperCase() + words.slice(1)
}
