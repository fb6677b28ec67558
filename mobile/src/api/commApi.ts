export * from './comm/messengers';
export * from './comm/negotiationReviews';
export * from './comm/telephony';
