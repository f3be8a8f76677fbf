/*
 * Keeps the voice-over choices and the prompter script in stored values. Settings are shared by
 * all projects and checked on reading, whereas a script is stored under its own project key.
 */
import { z } from 'zod'

import { type CameraShape, cameraShapeAspects } from '../../../features/capture/index.ts'
import { storedRecord, storedText } from '../../../foundation/stored-values/index.ts'

const storedSettings = storedRecord('voice-over-settings')

/**
 * Each field has its own fallback, so one bad value does not cost the others: a cameraRadius of 80
 * becomes 6, and a cameraFrame of size 0 becomes null, while the rest is kept. Unknown keys pass
 * through the loose object and survive the next write.
 */
const settingsSchema = z.looseObject({
  source: z.enum(['voice', 'camera']).catch('voice'),
  deviceId: z.string().nullable().catch(null),
  cameraId: z.string().nullable().catch(null),
  countdownEnabled: z.boolean().catch(false),
  cameraFrame: z
    .object({ x: z.number(), y: z.number(), size: z.number().positive() })
    .nullable()
    .catch(null),
  cameraShape: z.enum(Object.keys(cameraShapeAspects) as CameraShape[]).catch('landscape'),
  /** In percent of the picture's shorter side. */
  cameraRadius: z.number().min(0).max(50).catch(6),
})

export type VoiceOverSettings = z.infer<typeof settingsSchema>

export type TakeSource = VoiceOverSettings['source']

const storedScript = (projectKey: string) => storedText(`voice-over-script:${projectKey}`)

export function readSettings(): VoiceOverSettings {
  return settingsSchema.parse(storedSettings.read())
}

export function writeSettings(settings: VoiceOverSettings): void {
  storedSettings.write(settings)
}

/**
 * A project without a stored script gives an empty string, so callers need not handle a missing
 * one.
 */
export function readScript(projectKey: string): string {
  return storedScript(projectKey).read() ?? ''
}

export function writeScript(projectKey: string, script: string): void {
  storedScript(projectKey).write(script)
}
