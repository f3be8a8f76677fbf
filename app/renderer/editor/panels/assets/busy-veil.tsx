/*
 * Dims its nearest positioned ancestor under a spinner, taking its parent's corners.
 */
import { Spinner } from '../../../design-system/index.ts'

export function BusyVeil() {
  return (
    <span className="absolute inset-0 grid place-items-center rounded-[inherit] bg-black/55 text-white">
      <Spinner size="md" />
    </span>
  )
}
