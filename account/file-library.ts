// The page of the cloud file library.

export function setupFileLibrary(): void {}
