/*
 * Computes the next project state for each action without changing the old one, and wraps that in
 * an undo history. Adding, removing and replacing clips pass through withClips, which lays out one
 * track again, repairs the selection and recomputes the canvas; moving or resizing a clip only
 * lays out its track. Handing back the same state object tells the history that nothing happened.
 * The table of step names decides which actions can become undo steps.
 */
import { type CanvasSize, canvasSizeForMedia } from '../../../shell/thumbnails/index.ts'
import {
  type ClipInput,
  MAIN_TRACK_ID,
  type MediaItemInput,
  sequencedClipsOf,
  type Stamp,
  type StudioClip,
  type StudioMediaItem,
  type StudioState,
} from './studio-state.ts'
import { createUndoableReducer, type RecordableAction } from './undoable-history.ts'

type NewClip = ClipInput & Stamp

/**
 * The meta part is for the history wrapper; the reducer here doesn't read it.
 */
export type StudioAction = Pick<RecordableAction, 'meta'> &
  (
    | { type: 'ADD_MEDIA'; item: StudioMediaItem }
    | { type: 'REMOVE_MEDIA' | 'REMOVE_CLIP'; id: string }
    | { type: 'UPDATE_MEDIA'; id: string; updates: Partial<MediaItemInput> }
    | { type: 'ADD_CLIP'; clip: NewClip; insertAt?: number }
    | { type: 'REORDER_CLIPS'; clipId: string; toTrackIndex: number }
    | { type: 'SELECT_CLIP'; id: string | null }
    | { type: 'UPDATE_CLIP'; id: string; updates: Partial<ClipInput> }
    | { type: 'REPLACE_CLIPS'; clips: NewClip[] }
    | { type: 'RESET_AND_ADD_CLIP'; clip: NewClip }
    | { type: 'RESET_TIMELINE_AND_SET_ASPECT_RATIO' | 'SET_ASPECT_RATIO'; aspectRatio: CanvasSize }
  )

/**
 * ADD_MEDIA, UPDATE_MEDIA and SELECT_CLIP are left out: their label is null, so they change the
 * present in place, add no undo step and keep the redo entries.
 */
const STEP_NAMES: Partial<Record<StudioAction['type'], string>> = {
  REMOVE_MEDIA: 'remove_media',
  ADD_CLIP: 'add_clip',
  REMOVE_CLIP: 'remove_clip',
  REORDER_CLIPS: 'reorder_clips',
  UPDATE_CLIP: 'update_clip',
  REPLACE_CLIPS: 'replace_clips',
  RESET_AND_ADD_CLIP: 'change_aspect_ratio',
  RESET_TIMELINE_AND_SET_ASPECT_RATIO: 'change_aspect_ratio',
  SET_ASPECT_RATIO: 'change_aspect_ratio',
}

function historyLabelFor({ type }: StudioAction): string | null {
  const name = STEP_NAMES[type]
  return name ? `history.actions.${name}` : null
}

/**
 * The start time of 0 holds only until sequencedClipsOf lays out the clip's track.
 */
const placedOn = (clip: NewClip, trackId: string): StudioClip => ({
  ...clip,
  trackId,
  startTime: 0,
})

/** Track, selection and canvas follow the new list. */
function withClips(
  state: StudioState,
  clips: StudioClip[],
  trackId: string,
  selectedId = state.selectedClipId,
): StudioState {
  // If the wanted id isn't in the new list, the first clip is selected, or null when the list is
  // empty.
  return {
    ...state,
    clips: sequencedClipsOf(clips, trackId),
    selectedClipId: (clips.find(({ id }) => id === selectedId) ?? clips[0])?.id ?? null,
    aspectRatio: canvasSizeForMedia(clips, state.aspectRatio),
  }
}

/**
 * Passing null as the selection matches no clip, so the first of the new clips becomes selected.
 */
function withOnly(state: StudioState, clips: NewClip[]): StudioState {
  const placed = clips.map((clip) => placedOn(clip, MAIN_TRACK_ID))
  return withClips(state, placed, MAIN_TRACK_ID, null)
}

/**
 * The track must be looked up before the clip is filtered out, since that is the track whose gap
 * has to close.
 */
function withoutClip(state: StudioState, id: string): StudioState {
  const trackId = state.clips.find((clip) => clip.id === id)?.trackId ?? MAIN_TRACK_ID
  const clips = state.clips.filter((clip) => clip.id !== id)
  const next = withClips(state, clips, trackId)
  // withClips would select the first clip when nothing is selected. Removing a clip that isn't
  // selected must not do that, so the old selection is put back.
  return state.selectedClipId === id ? next : { ...next, selectedClipId: state.selectedClipId }
}

function withUpdatedMedia(state: StudioState, id: string, updates: Partial<MediaItemInput>) {
  const item = state.mediaItems.find((each) => each.id === id)
  if (!item) return state
  // Updates without a mediaUrl fall back to the item's own, so the clips below are rewritten only
  // when the address really changes.
  const { mediaUrl = item.mediaUrl } = updates
  return {
    ...state,
    mediaItems: state.mediaItems.map((each) => (each === item ? { ...item, ...updates } : each)),
    clips: state.clips.map((clip) =>
      clip.mediaItemId === id && mediaUrl !== item.mediaUrl ? { ...clip, mediaUrl } : clip,
    ),
  }
}

/**
 * The target index counts places on the clip's own track, after the moved clip has been taken out;
 * an unknown id returns the same state.
 */
function withMovedClip(state: StudioState, clipId: string, toTrackIndex: number): StudioState {
  const moved = state.clips.find(({ id }) => id === clipId)
  if (!moved) return state
  const isOnTrack = (clip: StudioClip) => clip.trackId === moved.trackId
  const order = state.clips.filter((clip) => isOnTrack(clip) && clip !== moved)
  order.splice(toTrackIndex, 0, moved)
  // Deals the new order into the places this track holds in the shared list, so clips of other
  // tracks stay where they are. With a1, b1, a2, a3 and a3 moved to 0, the order a3, a1, a2 gives
  // a3, b1, a1, a2. The order has exactly one clip for each such place, so shift never runs dry.
  const clips = state.clips.map((clip) => (isOnTrack(clip) ? order.shift()! : clip))
  return { ...state, clips: sequencedClipsOf(clips, moved.trackId) }
}

function withUpdatedClip(state: StudioState, id: string, updates: Partial<ClipInput>) {
  const clips = state.clips.map((clip) => (clip.id === id ? { ...clip, ...updates } : clip))
  // Only a new duration shifts the clips that follow; other updates leave the start times alone.
  const resized = updates.duration !== undefined && clips.find((clip) => clip.id === id)
  return { ...state, clips: resized ? sequencedClipsOf(clips, resized.trackId) : clips }
}

function studioReducer(state: StudioState, action: StudioAction): StudioState {
  switch (action.type) {
    case 'ADD_MEDIA':
      return { ...state, mediaItems: [...state.mediaItems, action.item] }
    case 'REMOVE_MEDIA': {
      // The item and its clips go in one action, so a single undo returns them together.
      const mediaItems = state.mediaItems.filter(({ id }) => id !== action.id)
      const clips = state.clips.filter(({ mediaItemId }) => mediaItemId !== action.id)
      return withClips({ ...state, mediaItems }, clips, MAIN_TRACK_ID)
    }
    case 'UPDATE_MEDIA':
      return withUpdatedMedia(state, action.id, action.updates)
    case 'ADD_CLIP': {
      const clip = placedOn(action.clip, action.clip.trackId ?? MAIN_TRACK_ID)
      // insertAt is an index into the list of all tracks' clips; without it the clip goes last.
      // The new clip also becomes the selected one.
      const clips = state.clips.toSpliced(action.insertAt ?? state.clips.length, 0, clip)
      return withClips(state, clips, clip.trackId, clip.id)
    }
    case 'REMOVE_CLIP':
      return withoutClip(state, action.id)
    case 'REORDER_CLIPS':
      return withMovedClip(state, action.clipId, action.toTrackIndex)
    case 'SELECT_CLIP':
      return { ...state, selectedClipId: action.id }
    case 'UPDATE_CLIP':
      return withUpdatedClip(state, action.id, action.updates)
    case 'REPLACE_CLIPS':
      return withOnly(state, action.clips)
    case 'RESET_AND_ADD_CLIP':
      // Clearing the canvas first keeps the old size out of the calculation, so the new clip
      // decides it.
      return withOnly({ ...state, aspectRatio: undefined }, [action.clip])
    case 'RESET_TIMELINE_AND_SET_ASPECT_RATIO':
      // The media items stay; only the timeline is emptied.
      return { ...state, clips: [], selectedClipId: null, aspectRatio: action.aspectRatio }
    case 'SET_ASPECT_RATIO':
      return { ...state, aspectRatio: action.aspectRatio }
  }
}

export const studioHistoryReducer = createUndoableReducer(studioReducer, historyLabelFor)
