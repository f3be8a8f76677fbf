/*
 * Wraps react-dropzone in a styled box that takes files by drop or by file dialog. Inside a
 * FileDropProvider the accept map, size limit and multiple flag come from the provider, and
 * outside of one from the area's own props. Accepted files go to one receiver chosen the same way,
 * while rejected ones go to onFileReject in both cases.
 */
import type { ComponentProps, MouseEvent } from 'react'
import { useDropzone } from 'react-dropzone'

import { cn } from '../variants.ts'
import { type AcceptMap, useFileDrop } from './file-drop-provider.tsx'

export const DEFAULT_MAX_DROP_BYTES = 100 * 1024 * 1024

export type FileDropAreaProps = Omit<ComponentProps<'div'>, 'title'> & {
  /**
   * Names the file input, stands in for missing children, and lies over given children while files
   * are dragged across.
   */
  title?: string
  onFileSelect?: (files: readonly File[]) => void
  /** Gets the files of a wrong type or size. */
  onFileReject?: (files: readonly File[]) => void
  /** In bytes. */
  maxSize?: number
  accept?: AcceptMap
  multiple?: boolean
  borderless?: boolean
  disableClick?: boolean
}

/** A zone that takes dropped files and opens the file dialog when it is clicked. */
export function FileDropArea({
  className,
  title,
  children,
  onFileSelect,
  onFileReject,
  maxSize = DEFAULT_MAX_DROP_BYTES,
  accept,
  multiple = false,
  borderless = false,
  disableClick = false,
  ...rest
}: FileDropAreaProps) {
  const collection = useFileDrop()
  // Inside a provider onFileSelect is not called; the provider's onFilesChange reports instead.
  const handleFiles = collection?.addFiles ?? onFileSelect
  // The provider's accept is taken even when undefined, since there it means any type and must not
  // fall back to the own prop. The library's click handling is off because openDialog replaces it.
  // Drag events do not bubble, so of two nested areas only the inner one handles a drop.
  const { getRootProps, getInputProps, isDragActive, open } = useDropzone({
    accept: collection ? collection.accept : accept,
    maxSize: collection?.maxSize ?? maxSize,
    multiple: collection?.multiple ?? multiple,
    noClick: true,
    noKeyboard: disableClick,
    noDragEventsBubbling: true,
    onDropAccepted: (files) => handleFiles?.(files),
    // With multiple off, react-dropzone also rejects a drop of two or more files as a whole.
    onDropRejected: (rejections) => onFileReject?.(rejections.map(({ file }) => file)),
  })

  function openDialog(event: MouseEvent): void {
    if (isDragActive || disableClick) return
    // Keeps a clickable parent, such as an outer drop area, from answering the same click.
    event.stopPropagation()
    open()
  }

  return (
    <div className={cn('w-full', className)} {...rest}>
      <div
        {...getRootProps({ onClick: openDialog })}
        className={cn(
          'focus-ring relative flex size-full flex-col justify-center rounded-large transition-colors duration-200',
          !disableClick && 'cursor-pointer',
          !borderless && 'border border-dashed border-outline-field p-8 hover:border-main',
          isDragActive && 'border-main bg-outline/50',
        )}
      >
        <input {...getInputProps({ 'aria-label': title })} />
        {children ?? (
          <p className="flex h-[150px] items-center justify-center text-center text-body-1 font-semibold">
            {title}
          </p>
        )}
        {children && isDragActive && title && (
          <p className="absolute inset-0 z-10 grid place-items-center rounded-[inherit] bg-surface/80 text-center text-body-1 font-semibold">
            {title}
          </p>
        )}
      </div>
    </div>
  )
}
