/** The element of the start document that the page is mounted into. */
export const PAGE_CONTAINER_ID = 'page'
