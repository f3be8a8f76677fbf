/*
 * Sends a recording to the main process in pieces of 16 MiB, each after the answer to the one
 * before, until an answer brings the registered file.
 */
import type { DesktopMediaFile } from '@kavrix/desktop-bridge'
import type { BridgeRuntime } from '@kavrix/desktop-shell'

import { IPC_CHANNELS } from '../shared/ipc-channels.ts'

/** A long recording is larger than any one buffer may be. */
const PIECE_BYTES = 16 * 1024 ** 2

export const sendRecording = async (
  runtime: BridgeRuntime,
  file: File,
): Promise<DesktopMediaFile> => {
  const id = crypto.randomUUID()
  // A file of 40 MiB goes out at 0, 16 and 32 MiB, and the third piece is the last. An empty file
  // sends nothing and ends in the error below.
  for (let position = 0; position < file.size; position += PIECE_BYTES) {
    const end = position + PIECE_BYTES
    const piece = { id, name: file.name, position, isLast: end >= file.size }
    const bytes = new Uint8Array(await file.slice(position, end).arrayBuffer())
    const answer = await runtime.invoke(IPC_CHANNELS.mediaSaveRecording, piece, bytes)
    const [registered] = answer as DesktopMediaFile[]
    if (registered) return registered
  }
  throw new Error(`${file.name} was not added to the local media library`)
}
