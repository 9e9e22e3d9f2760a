// Starts the console.
export {}
