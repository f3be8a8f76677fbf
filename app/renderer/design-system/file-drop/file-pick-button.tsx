/*
 * Shows a button that opens the file dialog of a hidden input beside it. A click on the button is
 * passed on to the input, and the input's change event hands the chosen files to the provider
 * around it or, without one, to onFileSelect. The provider's accept map and multiple flag win over
 * the own props in the same way.
 */
import { type ChangeEvent, type MouseEvent, useRef } from 'react'

import { Button, type ButtonProps } from '../button/button.tsx'
import { type AcceptMap, useFileDrop } from './file-drop-provider.tsx'

/** The text with which a file input names what it accepts. */
export function acceptToInputValue(accept: AcceptMap | undefined): string | undefined {
  if (!accept) return undefined
  // Types and extensions share one flat list; a type with no extensions adds just itself.
  return Object.entries(accept)
    .flatMap(([type, extensions]) => [type, ...extensions])
    .join(',')
}

export type FilePickButtonProps = ButtonProps & {
  onFileSelect?: (files: readonly File[]) => void
  accept?: AcceptMap
  multiple?: boolean
}

export function FilePickButton({
  onFileSelect,
  accept,
  multiple = false,
  variant,
  intent,
  onClick,
  children,
  ...rest
}: FilePickButtonProps) {
  const input = useRef<HTMLInputElement>(null)
  const collection = useFileDrop()
  // Setting either variant or intent drops both defaults, so a lone intent is not paired with the
  // tinted variant.
  const hasOwnLook = variant !== undefined || intent !== undefined
  const handleFiles = collection?.addFiles ?? onFileSelect

  function openDialog(event: MouseEvent<HTMLButtonElement>): void {
    onClick?.(event)
    // A drop area around the button would open a second dialog.
    event.stopPropagation()
    // This scripted click bubbles too, which is why the input stops its own click event as well.
    input.current?.click()
  }

  function takeFiles(event: ChangeEvent<HTMLInputElement>): void {
    // Copied into an array first, because emptying the input's value also empties its live
    // FileList.
    const files = [...(event.target.files ?? [])]
    // Emptied, the input reports the same file when it is chosen again.
    event.target.value = ''
    if (files.length > 0) handleFiles?.(files)
  }

  return (
    <>
      <Button
        variant={hasOwnLook ? variant : 'tinted'}
        intent={hasOwnLook ? intent : 'basic'}
        onClick={openDialog}
        {...rest}
      >
        {children}
      </Button>
      <input
        ref={input}
        type="file"
        hidden
        multiple={collection?.multiple ?? multiple}
        accept={acceptToInputValue(collection ? collection.accept : accept)}
        onClick={(event) => event.stopPropagation()}
        onChange={takeFiles}
      />
    </>
  )
}
