// The line drawings behind projected text.
export {}
