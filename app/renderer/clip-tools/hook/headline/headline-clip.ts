import {
  type EditorDocument,
  hookTextDefaultY,
  secondsToTicks,
  type TextClip,
} from '@kavrix/editor-document'

import { clipByRef, type ClipRef, textClipByRef, upsertClipByRef } from './clip-refs.ts'
import {
  type AgentHookText,
  type HookPresetId,
  hookPresetOfStyle,
  hookPresetText,
  hookRotationFor,
  hookTextFor,
  type HookTextLook,
} from './presets.ts'

const DEFAULT_SECONDS = 3
const POP_TICKS = secondsToTicks(0.35)
const FADE_TICKS = secondsToTicks(0.13)

function hookPopAnimation(): TextClip['animations'] {
  const timed = { kind: 'timed', split: { by: 'whole' } } as const
  const popIn = {
    atTicks: 0,
    pose: { opacity: 0, scaleX: 0.5, scaleY: 0.5 },
    easing: { curve: 'back', direction: 'out', overshoot: 1.7 },
  } as const
  const fadeOut = { atTicks: FADE_TICKS, pose: { opacity: 0 }, easing: 'linear' } as const
  return [
    { ...timed, phase: 'in', durationTicks: POP_TICKS, steps: [popIn] },
    { ...timed, phase: 'out', durationTicks: FADE_TICKS, steps: [fadeOut] },
  ]
}

/** The animations that the headline would have in a look. */
export function hookAnimationsFor(
  look: HookTextLook,
  original: AgentHookText | null,
  existing: TextClip | undefined,
): TextClip['animations'] {
  if (look.kind === 'original' && original) return original.clip.animations
  return existing?.animations ?? hookPopAnimation()
}

function hookTextClip(
  document: EditorDocument,
  ref: ClipRef,
  preset: HookPresetId,
  text: string,
): TextClip {
  const { display } = document.project
  const existing = textClipByRef(document, ref)
  const durationTicks = clipByRef(document, ref)?.durationTicks ?? secondsToTicks(DEFAULT_SECONDS)
  const span = { startTicks: 0, durationTicks }
  const box = existing?.sizing.mode === 'bounds' ? existing.transform : { width: 1, height: 1 }
  return {
    id: ref.clipId,
    kind: 'text',
    ...span,
    contentInTicks: 0,
    transform: {
      x: existing?.transform.x ?? display.width / 2,
      y: existing?.transform.y ?? hookTextDefaultY(document, span),
      width: box.width,
      height: box.height,
      rotation: hookRotationFor({ kind: 'preset', style: preset }, null),
    },
    text: hookPresetText(preset, text, display),
    sizing: existing?.sizing ?? { mode: 'intrinsic', anchorX: 0.5, anchorY: 0.5 },
    animations: hookAnimationsFor({ kind: 'preset', style: preset }, null, existing),
  }
}

function restyleHookTextClip(
  document: EditorDocument,
  ref: ClipRef,
  original: AgentHookText,
  text: string,
): TextClip {
  const existing = textClipByRef(document, ref)
  const { startTicks, durationTicks } = existing ?? original.clip
  // The assistant's own place may lie over a face by now: the framing has changed, or it was moved.
  const { x, y } = existing?.transform ?? {
    x: original.clip.transform.x,
    y: hookTextDefaultY(document, { startTicks: 0, durationTicks }),
  }
  return {
    ...original.clip,
    id: ref.clipId,
    startTicks,
    durationTicks,
    transform: { ...original.clip.transform, x, y },
    sizing:
      existing?.sizing.mode === original.clip.sizing.mode ? existing.sizing : original.clip.sizing,
    text: hookTextFor({ kind: 'original' }, original, text, document.project.display),
  }
}

export function writeHookText(
  document: EditorDocument,
  ref: ClipRef,
  look: HookTextLook,
  original: AgentHookText | null,
  text: string,
): EditorDocument {
  const clip =
    look.kind === 'original' && original
      ? restyleHookTextClip(document, ref, original, text)
      : hookTextClip(document, ref, look.kind === 'preset' ? look.style : 'box', text)
  return upsertClipByRef(document, ref, clip)
}

export function hookTextWithoutPreset(
  document: EditorDocument,
  ref: ClipRef,
): AgentHookText | null {
  const clip = textClipByRef(document, ref)
  if (!clip || hookPresetOfStyle(clip.text)) return null
  return { clip, displayWidth: document.project.display.width }
}

export function hookLookOf({ text }: TextClip): HookTextLook {
  const style = hookPresetOfStyle(text)
  return style ? { kind: 'preset', style } : { kind: 'original' }
}
