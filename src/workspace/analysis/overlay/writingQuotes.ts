/** Something to think about meanwhile. */
export const WRITING_QUOTES = [
  { text: "Look in thy heart, and write.", author: "Philip Sidney" },
  { text: "True ease in writing comes from art, not chance.", author: "Alexander Pope" },
  {
    text: "What is written without effort is in general read without pleasure.",
    author: "Samuel Johnson",
  },
  { text: "Fill your paper with the breathings of your heart.", author: "William Wordsworth" },
  {
    text: "Begin at the beginning, and go on till you come to the end: then stop.",
    author: "Lewis Carroll",
  },
  {
    text: "The difference between the almost right word and the right word is really a large matter.",
    author: "Mark Twain",
  },
  { text: "Vigorous writing is concise.", author: "William Strunk Jr." },
];

/**
 * Draws anew at each call, so a caller that wants one quote to stay has to keep it.
 * `Math.random()` stays below 1, so the index runs from 0 to 6 for seven quotes: 0.5 gives 3.5,
 * hence 3, the line by Wordsworth. The `!` holds as long as the list is not empty.
 */
export const drawQuote = () => WRITING_QUOTES[Math.floor(Math.random() * WRITING_QUOTES.length)]!;
