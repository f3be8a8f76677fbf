import { join } from 'node:path'

import type { Application } from '@kavrix/desktop-shell'

/** The folder of the page's built files. */
export const rendererDirectory = ({
  isPackaged,
  folder,
}: Pick<Application, 'isPackaged' | 'folder'>): string =>
  isPackaged ? join(folder, 'renderer') : join(folder, '..', 'kavrix', 'build-desktop', 'client')
