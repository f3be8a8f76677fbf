/*
 * Checks the rules that tie the records of a project together: unique ids, room for transitions,
 * fields reserved for the main row, transcripts for captions and a main row without gaps. One walk
 * goes through both lists of layers, sharing the id sets and the issue list among its steps, and
 * the main row is measured afterwards. Breaches are collected as issues with a path instead of
 * being thrown.
 */
import { transcriptOf } from '../captions/index.ts'
import { itemDurationTicks } from '../evaluation/index.ts'
import {
  type Composition,
  type GroupChild,
  isVisualClip,
  type Layer,
  type TimelineItem,
  type VisualClip,
} from '../items/index.ts'
import type { KeyframeTrack } from '../keyframes/index.ts'
import type { RuleIssue } from '../schema.ts'
import { isValidated } from '../validated.ts'
import { transitionHandleLimits } from './transition-room.ts'

type Path = RuleIssue['path']

/**
 * What is wrong with a project whose records are sound by themselves. Importers repair what the
 * first issue names, so texts, paths and order are relied on.
 */
export function validateComposition(project: Composition): RuleIssue[] {
  const issues: RuleIssue[] = []
  // The sets outlive the loop over the two lists, so an id may not recur above the captions
  // either.
  const layerIds = new Set<string>()
  const itemIds = new Set<string>()
  for (const list of ['layers', 'layersAboveCaptions'] as const) {
    for (const [index, layer] of (project.timeline[list] ?? []).entries()) {
      const path = ['timeline', list, index]
      if (layerIds.has(layer.id)) {
        issues.push({ path: [...path, 'id'], message: `Duplicate layer id ${layer.id}` })
      }
      layerIds.add(layer.id)
      checkItems(project, layer, path, itemIds, issues)
    }
  }
  checkMainLayer(project, issues)
  return issues
}

function checkItems(
  project: Composition,
  layer: Layer,
  layerPath: Path,
  itemIds: Set<string>,
  issues: RuleIssue[],
): void {
  const isMainLayer = layer.id === project.timeline.mainLayerId
  for (const [index, root] of layer.clips.entries()) {
    // The path ends at the clip on the layer, even for an item deep inside of a group; there only
    // the id in a duplicate message tells which item is meant.
    const report = (field: string, message: string) =>
      issues.push({ path: [...layerPath, 'clips', index, field], message })

    const refusal = transitionRefusal(root, layer.clips[index + 1], layer.clips[index - 1])
    if (refusal) report('transitionOut', refusal)

    const check = (item: TimelineItem): void => {
      // Lying in a group on the main row is not enough: a child with a layout is reported like a
      // clip of another row.
      const field = isMainLayer && root.kind !== 'group' ? undefined : sceneFieldOf(item)
      if (field === 'backdrop') report(field, 'A scene backdrop belongs to a main-layer clip')
      if (field === 'layout') report(field, 'A layout belongs to a main-layer clip')
      if (itemIds.has(item.id)) report('id', `Duplicate clip id ${item.id}`)
      itemIds.add(item.id)
      // Keyframe values depend on nothing outside of the item, so one already known as validated
      // is spared this check. Ids, captions and transitions depend on other records and are
      // checked each time.
      if (isVisualClip(item) && !isValidated(item)) issues.push(...keyframeIssues(item))
      if (item.kind === 'video' && item.captioned) issues.push(...captionIssues(project, item))
      if (item.kind === 'group') item.children.forEach(check)
    }
    check(root)
  }
}

function transitionRefusal(
  item: TimelineItem,
  next: TimelineItem | undefined,
  previous: TimelineItem | undefined,
): string | undefined {
  if (!isVisualClip(item) || !item.transitionOut) return undefined
  const room = transitionHandleLimits(item, next, previous)
  if (!room) {
    return 'Transition requires the adjacent visual clip within the saved SDK adjacency envelope'
  }
  const { beforeTicks, afterTicks } = item.transitionOut
  // The room after the cut depends on how much is taken before it, so the second limit is a
  // function of the first part.
  const fits = beforeTicks <= room.maxBeforeTicks && afterTicks <= room.maxAfterTicks(beforeTicks)
  return fits ? undefined : 'Transition windows exceed available clip handles'
}

/** The field by which an item shapes the whole scene, which only a clip of the main row may do. */
export function sceneFieldOf(item: TimelineItem): 'backdrop' | 'layout' | undefined {
  // An item with both fields yields only the backdrop, and so one issue.
  if ('backdrop' in item && item.backdrop) return 'backdrop'
  if ('layout' in item && item.layout) return 'layout'
  return undefined
}

const KEYFRAME_RULES = [
  {
    prefix: 'crop.',
    // One is excluded, as a side cropped by the whole extent would leave nothing to see.
    accepts: (value: number) => value >= 0 && value < 1,
    message: 'Crop keyframes must be source fractions in [0, 1)',
  },
  {
    prefix: 'zoom.factor',
    accepts: (value: number) => value >= 1,
    message: 'Zoom keyframes must be at least one',
  },
  {
    prefix: 'cornerRadius.',
    accepts: (value: number) => value >= 0 && value <= 1,
    message: 'Corner radius keyframes must be fractions of the short side',
  },
]

/**
 * Gives one issue for each refused value, coincident ones included, with an empty path. A track
 * whose name matches no prefix passes unchecked.
 */
function keyframeIssues({ animation = {} }: VisualClip): RuleIssue[] {
  return Object.entries(animation).flatMap(([key, track]: [string, KeyframeTrack | undefined]) => {
    const rule = KEYFRAME_RULES.find(({ prefix }) => key.startsWith(prefix))
    if (!rule || !track) return []
    return track
      .flatMap(({ value, coincident = [] }) => [value, ...coincident.map((entry) => entry.value)])
      .filter((value) => !rule.accepts(value))
      .map(() => ({ path: [], message: rule.message }))
  })
}

function captionIssues(
  { captions }: Composition,
  clip: Extract<GroupChild, { kind: 'video' }>,
): RuleIssue[] {
  if (!captions) {
    const message = `Captioned video ${clip.id} requires project captions`
    return [{ path: ['captions'], message }]
  }
  const { assetId } = clip.video
  // Words stored on the clip make a transcript unnecessary, even an empty list, since an array is
  // truthy.
  if (clip.captioned?.words || transcriptOf(captions.transcripts, assetId)) return []
  return [{ path: ['captions', 'transcripts'], message: `Missing transcript for ${assetId}` }]
}

function checkMainLayer({ timeline }: Composition, issues: RuleIssue[]): void {
  const { mainLayerId, layers } = timeline
  if (mainLayerId === undefined) return
  const layerIndex = layers.findIndex((layer) => layer.id === mainLayerId)
  const main = layers[layerIndex]
  if (!main) {
    const path = ['timeline', 'mainLayerId']
    issues.push({ path, message: `Missing main layer ${mainLayerId}` })
    return
  }
  // The first clip has to start at tick 0.
  let expectedTicks = 0
  for (const [index, item] of main.clips.entries()) {
    if (item.startTicks !== expectedTicks) {
      issues.push({
        path: ['timeline', 'layers', layerIndex, 'clips', index, 'startTicks'],
        message: `Main-track clip ${item.id} must start at ${expectedTicks}, where the previous clip ends`,
      })
    }
    // Goes on from where the clip does start, not from where it should, so a single gap is
    // reported once. With one-second clips at 0, 1, 2.5 and 3.5 seconds, only the third is named.
    expectedTicks = item.startTicks + itemDurationTicks(item)
  }
}
