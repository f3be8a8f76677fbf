export { inkOf, isRed } from './ink.ts'
export { entranceOf, requestOf, SECOND, splitBy, TEST_STYLE, textOf } from './requests.ts'
