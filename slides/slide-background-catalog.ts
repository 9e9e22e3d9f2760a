// The pictures that come with the program.

/** The address of a shipped picture, by its path in the folder of pictures. */
export function backgroundUrl({ image }: { image: string }): string {
  return new URL(`./assets/${image}`, import.meta.url).href
}
