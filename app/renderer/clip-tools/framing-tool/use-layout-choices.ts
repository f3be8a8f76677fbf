/*
 * Turns the document and the play position into the layout choices of one scene, and turns choices
 * into edits. The playhead picks the scene, and the framing is read from the document at that
 * scene's start, with a remembered or suggested layout where nothing can be read. Selecting a
 * layout or moving a region first makes sure that a scene is under the playhead, then passes an
 * edit on, whose result comes back as the next document. Layout preferences are kept beside this,
 * as a fallback for scenes without a readable framing.
 */
import type { EditorDocument } from '@kavrix/editor-document'
import { useState, useSyncExternalStore } from 'react'

import {
  completeFraming,
  frameScene,
  framingFromDocument,
  restoreScene,
} from '../framing/edits/index.ts'
import {
  layoutPreferenceKey,
  preferredLayoutOf,
  readLayoutPreferences,
  writeLayoutPreference,
} from '../framing/layout-preferences.ts'
import { contentTypeFraming, type SceneFraming, UNSEEN } from '../framing/scenes/index.ts'
import { SCENE_ENTRY_SECONDS, type SceneClip, sceneIndexAt } from '../framing/source/index.ts'
import {
  type CropRegion,
  type LayoutFraming,
  rankLayoutsForScene,
  withRegions,
} from '../layouts/geometry/index.ts'
import type { FramingPlayback } from './use-framing-playback.ts'

export type LayoutChoices = {
  /** Of the scene under the playhead; the first scene where there is none. */
  framing: LayoutFraming
  sceneCount: number
  sceneIndex: number
  orderedLayoutIds: string[]
  selectScene: (index: number) => void
  selectLayout: (layoutId: string) => void
  updateRegion: (cellId: string, region: CropRegion) => void
  /** What choosing a layout would give. */
  framingForLayout: (layoutId: string) => LayoutFraming
}

type LayoutChoicesInput = {
  document: EditorDocument
  agentDocument: EditorDocument | undefined
  change: (edit: (document: EditorDocument) => EditorDocument) => void
  /** One for each of the clips. */
  scenes: readonly SceneFraming[]
  clips: readonly SceneClip[]
  playback: FramingPlayback
  sourceAspect: number
}

/** In a clip of more scenes, a choice says more about that scene than about the person's taste. */
const MOST_SCENES_TO_REMEMBER = 3

/**
 * Stands in when there are no scenes; remember compares with this very object to leave preferences
 * untouched.
 */
const NO_SCENE: SceneFraming = { start: 0, end: 0, ...UNSEEN }

/** The document is the only state: every choice is written to it and read back from it. */
export function useLayoutChoices(input: LayoutChoicesInput): LayoutChoices {
  const { document, agentDocument, scenes, clips, playback, sourceAspect } = input
  const [preferences, setPreferences] = useState(readLayoutPreferences)
  const playedIndex = () => sceneIndexAt(clips, playback.getCurrentTime())
  // The index is negative where no scene is playing, and then the first scene is shown.
  const sceneIndex = Math.max(0, useSyncExternalStore(playback.subscribeTime, playedIndex))
  const scene = scenes[sceneIndex] ?? NO_SCENE
  const suggested = contentTypeFraming().defaultLayoutFor(scene, undefined, sourceAspect)
  const agentFraming = agentDocument && framingFromDocument(agentDocument, scene.start)

  const completed = (framing: LayoutFraming) =>
    completeFraming(framing, scene, sourceAspect, document.project.display)
  const framingIn = (shown: EditorDocument) =>
    completed(
      framingFromDocument(shown, scene.start) ?? {
        layoutId: preferredLayoutOf(preferences, scene) ?? suggested,
        regions: {},
      },
    )
  // The assistant's regions count only for the layout it used itself; another layout starts with
  // empty regions, which completeFraming fills from the scene.
  const untouched = (layoutId: string) =>
    completed(agentFraming?.layoutId === layoutId ? agentFraming : { layoutId, regions: {} })
  const framing = framingIn(document)

  function selectScene(index: number): void {
    const clip = clips[index]
    // Half the duration caps the step into the clip: one that starts at 3 s and lasts 0.2 s is
    // entered at 3.1 s at the latest, so the playhead does not overshoot a short scene.
    if (clip) playback.seek(clip.startTime + Math.min(SCENE_ENTRY_SECONDS, clip.duration / 2))
  }

  function change(edit: (current: EditorDocument) => EditorDocument): void {
    // The player must show the scene that changes, not a teaser or the clip's end.
    if (playedIndex() < 0) selectScene(0)
    input.change(edit)
  }

  function remember(layoutId: string): void {
    if (scene === NO_SCENE || scene.kind === 'content') return
    if (scenes.length > MOST_SCENES_TO_REMEMBER) return
    // The key comes from the scene, so the choice also serves other scenes that give the same key.
    const key = layoutPreferenceKey(scene)
    setPreferences({ ...preferences, [key]: layoutId })
    writeLayoutPreference(key, layoutId)
  }

  return {
    framing,
    sceneCount: scenes.length,
    sceneIndex,
    orderedLayoutIds: rankLayoutsForScene(suggested, scene.kind, scene.faces.length),
    selectScene,
    // The layout in use keeps its adjusted regions; the others show what selectLayout would start
    // from.
    framingForLayout: (layoutId) => (layoutId === framing.layoutId ? framing : untouched(layoutId)),
    selectLayout(layoutId) {
      remember(layoutId)
      // If the assistant used this layout here, its framing is copied from its document as it
      // stands; otherwise the regions are computed and written.
      change((current) =>
        agentDocument && agentFraming?.layoutId === layoutId
          ? restoreScene(current, { scene, scenes }, agentDocument)
          : frameScene(current, { scene, scenes }, untouched(layoutId), sourceAspect),
      )
    },
    updateRegion: (cellId, region) =>
      change((current) => {
        // Starts from the document given to the edit, not from the framing of this render, so the
        // other cells keep the regions they have there.
        const moved = completed(withRegions(framingIn(current), { [cellId]: region }))
        return frameScene(current, { scene, scenes }, moved, sourceAspect)
      }),
  }
}
