import type { ComponentType } from 'react'

import { Buttons } from './buttons.tsx'

export type GalleryPage = { name: string; Content: ComponentType }

/** Every component of the kit in every variant and state, for tests and for the eye. */
export const GALLERY: GalleryPage[] = [{ name: 'buttons', Content: Buttons }]

export function Gallery({ page: { Content } }: { page: GalleryPage }) {
  return (
    <main className="flex min-h-screen flex-col gap-8 bg-background p-8">
      <Content />
    </main>
  )
}
