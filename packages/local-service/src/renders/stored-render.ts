export type StoredRender = {
  id: string
  userId: string
  projectId: string
  status: 'QUEUED' | 'RENDERING' | 'READY' | 'FAILED'
  progress: number | null
  fps: number
  revision: number
  createdAt: string
  error: { code: string; message: string } | null
  /** Path of the finished video in storage. */
  video: string | null
  /** Path of a picture from its opening. */
  poster?: string
  seconds?: number
  /** Media that it shows as they were uploaded, since no original was on this computer. */
  copies?: string[]
}
