import type { Ref } from 'react'

type HiddenFileInputProps = {
  /** Clicking the element opens the chooser. */
  ref: Ref<HTMLInputElement>
  accept: string
  multiple?: boolean
  onFiles: (files: [File, ...File[]]) => void
}

export function HiddenFileInput({ onFiles, ...attributes }: HiddenFileInputProps) {
  return (
    <input
      {...attributes}
      type="file"
      hidden
      onChange={({ currentTarget: input }) => {
        const [first, ...others] = input.files ?? []
        // Emptied, it reports the same file again.
        input.value = ''
        if (first) onFiles([first, ...others])
      }}
    />
  )
}
