/*
 * Plays a drag by dispatching its events one frame apart, all sharing one DataTransfer, so the
 * drop can read what dragstart wrote.
 */
import type { page } from 'vitest/browser'

type Place = ReturnType<typeof page.getByRole>

/** Drags as the browser does; answers whether it would allow the drop. */
export async function drag(from: Place, to: Place): Promise<boolean> {
  const data = new DataTransfer()
  const [source, target] = [from.element(), to.element()]
  const send = async (element: Element, type: string) => {
    const options = { bubbles: true, cancelable: true, dataTransfer: data }
    // dispatchEvent returns false once a handler has called preventDefault, and that is how a
    // dragover allows a drop.
    const isPrevented = !element.dispatchEvent(new DragEvent(type, options))
    await new Promise(requestAnimationFrame)
    return isPrevented
  }
  await send(source, 'dragstart')
  const isAllowed = await send(target, 'dragover')
  if (isAllowed) await send(target, 'drop')
  await send(source, 'dragend')
  return isAllowed
}
