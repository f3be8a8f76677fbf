/*
 * Holds one list of files in state and shares it, with the rules for adding to it, through a
 * context. Drop areas and pick buttons below read that context and call addFiles, which trims the
 * new files, stores the result and reports it. The list lives only here; onFilesChange tells the
 * parent of additions but cannot set it.
 */
import { type ComponentProps, createContext, useContext, useMemo, useState } from 'react'

import { cn } from '../variants.ts'

/** MIME types or patterns with the file extensions they cover, each with its dot. */
export type AcceptMap = Record<string, string[]>

export type FileDropContextValue = {
  files: readonly File[]
  addFiles: (files: readonly File[]) => void
  multiple: boolean
  accept?: AcceptMap
  /** In bytes. */
  maxSize: number
  /**
   * True as well when no minimum is set.
   */
  hasMinFiles: boolean
  aspectRatio: number
}

const FileDropContext = createContext<FileDropContextValue | undefined>(undefined)

/**
 * Gives undefined outside a provider, which is how callers know to use their own props.
 */
export function useFileDrop(): FileDropContextValue | undefined {
  return useContext(FileDropContext)
}

export type FileDropProviderProps = Omit<ComponentProps<'div'>, 'onChange'> & {
  multiple?: boolean
  accept?: AcceptMap
  maxSizeInMb?: number
  maxFiles?: number
  minFiles?: number
  aspectRatio?: number
  returnNewFilesOnly?: boolean
  onFilesChange?: (files: readonly File[]) => void
  variant?: 'default' | 'minimal'
}

/** Collects the files of all drop areas and pick buttons inside it. */
export function FileDropProvider({
  multiple = false,
  accept,
  maxSizeInMb = 100,
  maxFiles = Infinity,
  minFiles,
  aspectRatio = 1,
  returnNewFilesOnly = false,
  onFilesChange,
  variant = 'default',
  className,
  ...rest
}: FileDropProviderProps) {
  const [files, setFiles] = useState<readonly File[]>([])
  // addFiles counts from the files of the render it was made in, so files has to stay among the
  // dependencies.
  const context = useMemo(() => {
    function addFiles(added: readonly File[]): void {
      // With maxFiles 3 and one file held, room is 2 and a pick of three loses its last. The floor
      // of zero matters if maxFiles drops below the count: a negative end would make slice cut
      // from the back.
      const room = Math.max(0, maxFiles - files.length)
      // Without multiple the new file replaces the old one, and maxFiles plays no part.
      const collected = multiple ? [...files, ...added.slice(0, room)] : added.slice(0, 1)
      setFiles(collected)
      // The new files are reported uncut, even those that found no room.
      onFilesChange?.(returnNewFilesOnly ? added : collected)
    }
    return {
      files,
      addFiles,
      multiple,
      accept,
      maxSize: maxSizeInMb * 1024 * 1024,
      hasMinFiles: minFiles === undefined || files.length >= minFiles,
      aspectRatio,
    }
  }, [
    files,
    multiple,
    accept,
    maxSizeInMb,
    maxFiles,
    minFiles,
    aspectRatio,
    returnNewFilesOnly,
    onFilesChange,
  ])
  return (
    <FileDropContext value={context}>
      <div
        className={cn(
          'flex w-full flex-col items-center justify-center',
          variant === 'default' ? 'bg-surface' : 'bg-transparent',
          className,
        )}
        {...rest}
      />
    </FileDropContext>
  )
}
