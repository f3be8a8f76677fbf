import {
  BlendMode,
  type Composition,
  frameDurationTicks,
  mediaFromUrl,
  setTransition,
  ticksToSeconds,
  type TransitionOverlay,
} from '@kavrix/editor-document'
import {
  applyLottieProperties,
  convertTransitionShader,
  parsePaletteSlots,
} from '@kavrix/project-import'

import { editOf, type EditorHost } from '../../host/index.ts'
import {
  convertPreset,
  type PresetFinding,
  reportPresetFindings,
  type TransitionPresetItem,
} from '../presets/index.ts'
import { previewTransition, type TransitionCut, transitionCuts } from './transition-cuts.ts'

const NON_SHADER_KEYS = new Set([
  'defaultDuration',
  'palette',
  'authoringPalette',
  'overlayBlendMode',
])

type Unplaced<Overlay> = Overlay extends unknown ? Omit<Overlay, 'placement'> : never
type UnplacedOverlay = Unplaced<TransitionOverlay>

export async function transitionOverlayFromPreset(
  host: EditorHost,
  { name, overlayUrl, parameters }: TransitionPresetItem,
): Promise<UnplacedOverlay | undefined> {
  if (!overlayUrl) return undefined
  const path = new URL(overlayUrl, location.href).pathname.toLowerCase()
  if (path.endsWith('.webm')) {
    const assetId = await host.media.import(mediaFromUrl(overlayUrl, 'video', name))
    const blend = BlendMode.safeParse(String(parameters.overlayBlendMode).toLowerCase()).data
    return { kind: 'video', assetId, blend: blend ?? 'normal' }
  }
  if (!path.endsWith('.json')) {
    throw new Error(`Transition preset ${name} has an overlay that is neither WebM nor Lottie`)
  }
  const assetId = await host.media.import(mediaFromUrl(overlayUrl, 'lottie', name))
  const authoring = parsePaletteSlots(parameters.authoringPalette)
  if (!authoring) return { kind: 'lottie', assetId }
  const media = host.editor?.getMedia().get(assetId)
  if (!media || !('kind' in media) || media.kind !== 'lottie') {
    throw new Error(`The overlay of ${name} did not open as a Lottie`)
  }
  const { overrides } = applyLottieProperties(media.data, [], authoring)
  const slots = Object.fromEntries(parsePaletteSlots(parameters.palette) ?? authoring)
  return { kind: 'lottie', assetId, palette: { slots }, ...(overrides.length > 0 && { overrides }) }
}

export function transitionFromPreset(
  project: Composition,
  { id, shaderType, parameters }: TransitionPresetItem,
  { shorterClipSeconds, isOnMainRow }: Pick<TransitionCut, 'shorterClipSeconds' | 'isOnMainRow'>,
  overlay: UnplacedOverlay | undefined,
) {
  const { defaultDuration } = parameters
  const frame = ticksToSeconds(frameDurationTicks(project.timeline.fps))
  const wantedHalf =
    typeof defaultDuration === 'number' && defaultDuration > 0
      ? defaultDuration / 2
      : Math.max(frame, Math.min(0.5, shorterClipSeconds / 2))
  const half = Math.min(wantedHalf, shorterClipSeconds)
  const properties = Object.entries(parameters).filter(([key]) => !NON_SHADER_KEYS.has(key))
  const { result, findings } = convertPreset((report) =>
    convertTransitionShader(
      { id, transitionId: shaderType, properties, inDuration: half, outDuration: half },
      `transition preset ${id}`,
      report,
      overlay && { ...overlay, placement: isOnMainRow ? 'top' : 'layer' },
    ),
  )
  return { transition: { ...result, presetId: id }, findings }
}

/** At every cut or at none. */
async function applyTransitionPresets(
  host: EditorHost,
  preset: TransitionPresetItem,
  clipIds: readonly string[],
): Promise<PresetFinding[]> {
  const overlay = await transitionOverlayFromPreset(host, preset)
  const allFindings: PresetFinding[] = []
  host.apply(
    editOf((project) => {
      const cuts = new Map(transitionCuts(project).map((cut) => [cut.clipId, cut]))
      return clipIds.reduce((changed, clipId) => {
        const cut = cuts.get(clipId)
        if (!cut) throw new Error(`Missing cut after ${clipId}`)
        const { transition, findings } = transitionFromPreset(changed, preset, cut, overlay)
        allFindings.push(...findings)
        return setTransition(changed, clipId, transition)
      }, project)
    }),
  )
  return allFindings
}

/** Applies a preset, at further cuts too, and then selects and plays the one after `clipId`. */
export async function applyTransitionPresetAtCut(
  host: EditorHost,
  preset: TransitionPresetItem,
  clipId: string,
  allClipIds: readonly string[] = [clipId],
): Promise<void> {
  reportPresetFindings(preset.name, await applyTransitionPresets(host, preset, allClipIds))
  host.select({ kind: 'transition', clipId })
  await previewTransition(host, clipId)
}
