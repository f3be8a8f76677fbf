/*
 * Offers a chat two ways to attach a single video: a file from the hidden input, or the import
 * dialog with its channel picker. Both file routes pass through `takeFirst`, and a channel's video
 * goes straight to the host. Recording is left out through the menu's `options`.
 */
import { useRef, useState } from 'react'

import type { ListedVideo } from '../../../foundation/api/index.ts'
import { HiddenFileInput } from '../../uploads/index.ts'
import { ImportChoice } from './import-choice.tsx'
import { PlusMenu } from './plus-menu.tsx'

export type PlusButtonProps = {
  onVideoPicked: (file: File) => void
  onChannelVideoPicked: (video: ListedVideo) => void
}

/** The attach control of a chat that takes one video. */
export function PlusButton({ onVideoPicked, onChannelVideoPicked }: PlusButtonProps) {
  const input = useRef<HTMLInputElement>(null)
  const [isImportOpen, setImportOpen] = useState(false)
  const chooseFile = () => input.current?.click()
  // Files after the first are ignored. The `!` checks nothing at run time, so callers must hand
  // over at least one file.
  const takeFirst = ([file]: File[]) => onVideoPicked(file!)
  return (
    <>
      <HiddenFileInput ref={input} accept="video/*,.mov,.mkv" onFiles={takeFirst} />
      <PlusMenu
        options={['upload', 'import']}
        onSelect={(id) => (id === 'import' ? setImportOpen(true) : chooseFile())}
      />
      <ImportChoice
        open={isImportOpen}
        onOpenChange={setImportOpen}
        onChannelVideoPicked={onChannelVideoPicked}
        onFilesPicked={takeFirst}
        onChooseFile={chooseFile}
      />
    </>
  )
}
