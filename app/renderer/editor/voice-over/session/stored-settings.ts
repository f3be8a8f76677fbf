import { z } from 'zod'

import { type CameraShape, cameraShapeAspects } from '../../../features/capture/index.ts'

const SETTINGS_KEY = 'voice-over-settings'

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

const scriptKeyOf = (projectKey: string) => `voice-over-script:${projectKey}`

function write(key: string, text: string): void {
  try {
    localStorage.setItem(key, text)
  } catch {
    // The value still holds for as long as the editor is open.
  }
}

export function readSettings(): VoiceOverSettings {
  try {
    return settingsSchema.parse(JSON.parse(localStorage.getItem(SETTINGS_KEY) ?? '{}'))
  } catch {
    return settingsSchema.parse({})
  }
}

export function writeSettings(settings: VoiceOverSettings): void {
  write(SETTINGS_KEY, JSON.stringify(settings))
}

export function readScript(projectKey: string): string {
  try {
    return localStorage.getItem(scriptKeyOf(projectKey)) ?? ''
  } catch {
    return ''
  }
}

export function writeScript(projectKey: string, script: string): void {
  write(scriptKeyOf(projectKey), script)
}
