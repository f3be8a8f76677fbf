export { CHROMIUM_NAMES, findProgram } from '@kavrix/desktop-shell'
