/*
 * Turns method calls into reducer actions for one given history value. Ids and import times are
 * made here, before dispatch, which keeps the reducer free of clocks and randomness and lets the
 * adding methods return an id at once. The state and the undo flags describe the history passed
 * in; a dispatched change shows only in the next set of actions built from the new history.
 */
import type { CanvasSize } from '../../../shell/thumbnails/index.ts'
import type { StudioAction } from './studio-reducer.ts'
import type { ClipInput, MediaItemInput, StudioState } from './studio-state.ts'
import type { HistoryAction, StudioHistory } from './undoable-history.ts'

export type StepOptions = { skipHistory?: boolean }

type StudioActionsOptions = {
  history: StudioHistory<StudioState>
  dispatch: (action: StudioAction | HistoryAction<StudioState>) => void
  createId: () => string
  now: () => number
}

export function createStudioActions({ history, dispatch, createId, now }: StudioActionsOptions) {
  const { state } = history.present
  // The new id and time come last, so they win over any the input carries.
  const stamped = <Input>(input: Input) => ({ ...input, id: createId(), importedAt: now() })
  // The flag travels in the action's meta, where the undoable reducer finds it and changes the
  // present without recording a step.
  const send = (action: StudioAction, options?: StepOptions) =>
    dispatch(options?.skipHistory ? { ...action, meta: { skipHistory: true } } : action)

  return {
    state,
    canUndo: history.past.length > 0,
    canRedo: history.future.length > 0,
    addMedia(input: MediaItemInput, options?: StepOptions): string {
      const item = stamped(input)
      send({ type: 'ADD_MEDIA', item }, options)
      return item.id
    },
    removeMedia(id: string): void {
      // Media that no clip uses leaves the timeline as it is, so its removal takes no undo step.
      // If a clip uses it, the removal is recorded and an undo brings back both.
      const isShown = state.clips.some(({ mediaItemId }) => mediaItemId === id)
      send({ type: 'REMOVE_MEDIA', id }, { skipHistory: !isShown })
    },
    updateMedia: (id: string, updates: Partial<MediaItemInput>) =>
      send({ type: 'UPDATE_MEDIA', id, updates }),
    addClip(input: ClipInput, insertAt?: number, options?: StepOptions): string {
      const clip = stamped(input)
      send({ type: 'ADD_CLIP', clip, insertAt }, options)
      return clip.id
    },
    removeClip: (id: string) => send({ type: 'REMOVE_CLIP', id }),
    reorderClips: (clipId: string, toTrackIndex: number) =>
      send({ type: 'REORDER_CLIPS', clipId, toTrackIndex }),
    selectClip: (id: string | null) => send({ type: 'SELECT_CLIP', id }),
    updateClip: (id: string, updates: Partial<ClipInput>, options?: StepOptions) =>
      send({ type: 'UPDATE_CLIP', id, updates }, options),
    replaceClips(inputs: ClipInput[], options?: StepOptions): string[] {
      // The returned ids are in the order of the inputs.
      const clips = inputs.map(stamped)
      send({ type: 'REPLACE_CLIPS', clips }, options)
      return clips.map(({ id }) => id)
    },
    setAspectRatio: (aspectRatio: CanvasSize) => send({ type: 'SET_ASPECT_RATIO', aspectRatio }),
    resetTimelineAndSetAspectRatio: (aspectRatio: CanvasSize) =>
      send({ type: 'RESET_TIMELINE_AND_SET_ASPECT_RATIO', aspectRatio }),
    resetTimelineAndAddClip(input: ClipInput): string {
      const clip = stamped(input)
      send({ type: 'RESET_AND_ADD_CLIP', clip })
      return clip.id
    },
    undo: () => dispatch({ type: '__UNDO' }),
    redo: () => dispatch({ type: '__REDO' }),
    // Starts a new history with the snapshot as its present, so loading can't be undone and
    // earlier steps are gone.
    loadSnapshot: (snapshot: StudioState, labelKey = 'history.actions.load_draft') =>
      dispatch({ type: '__SET_STATE', state: snapshot, labelKey }),
    serialize: () => ({ state, history }),
  }
}
