// What a meeting report says where nobody has said otherwise.

export const REPORT_FR = {
  defaultMeetingTime: '9h00',
  defaultMeetingPlace: 'Bungalow OPC',
  meetingTitle: (number: number) => `Réunion de chantier n°${number}`,
}

export const REPORT_EN: typeof REPORT_FR = {
  defaultMeetingTime: '9:00',
  defaultMeetingPlace: 'Site office',
  meetingTitle: (number) => `Site meeting no. ${number}`,
}
