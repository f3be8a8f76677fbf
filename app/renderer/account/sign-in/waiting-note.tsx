/*
 * Puts a spinner beside a text whose status role lets screen readers announce it.
 */
import { Spinner } from '../../design-system/index.ts'

export function WaitingNote({ text }: { text: string }) {
  return (
    <p role="status" className="flex items-center justify-center gap-2 text-body-2">
      <Spinner size="sm" intent="main" />
      {text}
    </p>
  )
}
