// The text appearance of projected text.
export {}
