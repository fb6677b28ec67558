/** Money coming in; expenses keep the colour of the text. */
export const incomeColor = (isDark: boolean) => (isDark ? '#86efac' : '#15803d');
