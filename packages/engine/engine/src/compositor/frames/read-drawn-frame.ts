import { isSoftwareRenderer } from '../../device/index.ts'
import { nextTask } from '../../tasks/index.ts'
import type { Compositor } from '../compositor.ts'
import { WebGLContextLostError } from '../gl/context.ts'
import { created } from '../gl/created.ts'
import type { CompositorTexture } from '../gl/textures.ts'
import { packNv12, readPackedNv12, withoutPadding } from './pack-nv12.ts'

/** Ends when the card has done all that it was given so far. */
const cardIsDone = async (gl: WebGL2RenderingContext): Promise<void> => {
  const fence = gl.fenceSync(gl.SYNC_GPU_COMMANDS_COMPLETE, 0)
  gl.flush()
  // The answer changes only between two tasks, and a lost context never gives one.
  do await nextTask()
  while (!gl.isContextLost() && gl.getSyncParameter(fence!, gl.SYNC_STATUS) !== gl.SIGNALED)
  gl.deleteSync(fence)
}

/** A read into memory would hold up the page until the card has drawn. */
export const readThroughBuffer = async (
  compositor: Compositor,
  picture: CompositorTexture,
  bytes: Uint8Array,
): Promise<void> => {
  const { gl } = compositor
  const buffer = created(gl.createBuffer(), 'WebGL pixel buffer')
  const withBuffer = (use: () => void): void => {
    gl.bindBuffer(gl.PIXEL_PACK_BUFFER, buffer)
    use()
    gl.bindBuffer(gl.PIXEL_PACK_BUFFER, null)
  }
  try {
    const packed = packNv12(compositor, picture, ({ width, height }) =>
      withBuffer(() => {
        gl.bufferData(gl.PIXEL_PACK_BUFFER, width * height * 4, gl.STREAM_READ)
        gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, 0)
      }),
    )
    await cardIsDone(gl)
    withBuffer(() =>
      withoutPadding(picture, packed, bytes, (rows) =>
        gl.getBufferSubData(gl.PIXEL_PACK_BUFFER, 0, rows),
      ),
    )
  } finally {
    gl.deleteBuffer(buffer)
  }
}

/**
 * Fills `bytes` with a drawn texture as NV12, top row first. The texture is free as soon as this has
 * been called.
 */
export const readDrawnFrame = async (
  compositor: Compositor,
  picture: CompositorTexture,
  bytes: Uint8Array,
): Promise<void> => {
  // In software there is no card to wait for, and the buffer would only be another copy.
  if (isSoftwareRenderer()) readPackedNv12(compositor, picture, bytes)
  else await readThroughBuffer(compositor, picture, bytes)
  if (compositor.gl.isContextLost()) throw new WebGLContextLostError()
}
