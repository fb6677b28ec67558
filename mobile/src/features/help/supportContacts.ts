export const SUPPORT_EMAIL = 'support@tavrix.example';
export const SUPPORT_PHONE_DISPLAY = '8 800 000 00 00';
