/*
 * Lists the example pages as data, each with a name, the component that draws it and a height, and
 * renders one of them in a padded column at least as tall as the window. A page's component gets
 * no props, so it has to bring all its example content itself.
 */
import type { ComponentType } from 'react'

import { Buttons } from './buttons.tsx'
import { Choices } from './choices.tsx'
import { Display } from './display.tsx'
import { Fields } from './fields.tsx'
import {
  OpenDatePicker,
  OpenDialog,
  OpenMenus,
  OpenSheet,
  OpenStatusDialog,
  ShownToasts,
} from './overlays.tsx'
import { Panels } from './panels.tsx'

/**
 * `width` may be left out, so whoever reads the list needs a width of their own; only the sheet
 * sets one, 390.
 */
export type GalleryPage = { name: string; Content: ComponentType; width?: number; height: number }

/** Every component of the kit in every variant and state, for tests and for the eye. */
export const GALLERY: GalleryPage[] = [
  { name: 'buttons', Content: Buttons, height: 860 },
  { name: 'fields', Content: Fields, height: 720 },
  { name: 'choices', Content: Choices, height: 660 },
  { name: 'display', Content: Display, height: 1260 },
  { name: 'panels', Content: Panels, height: 1100 },
  { name: 'dialog', Content: OpenDialog, height: 480 },
  { name: 'status-dialog', Content: OpenStatusDialog, height: 480 },
  { name: 'sheet', Content: OpenSheet, width: 390, height: 640 },
  { name: 'toasts', Content: ShownToasts, height: 420 },
  { name: 'menus', Content: OpenMenus, height: 480 },
  { name: 'date-time-picker', Content: OpenDatePicker, height: 560 },
]

/**
 * Takes nothing but `Content` from the entry: the sizes have no effect here and are left to
 * whoever opens the page.
 */
export function Gallery({ page: { Content } }: { page: GalleryPage }) {
  return (
    <main className="flex min-h-screen flex-col gap-8 bg-background p-8">
      <Content />
    </main>
  )
}
