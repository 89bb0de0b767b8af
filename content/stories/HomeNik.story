== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Nik: [e=smile]Good evening. I had put out a chair. It was for you after all. @NikG
== LongTimeNoSee
Nik: [e=shy]I left it unlocked. I never do that. I sat beside it instead. @NikL
== Settled
Nik: [e=neutral]This one closes properly. You can hear it be relieved. @NikS
== Tap1
Nik: [e=neutral]Two hundred and six keys. I know them by their manners. @Nik1
== Tap2
Nik: [e=closed]The green one? I have that key, too. Yes. @Nik2
== Tap3
Nik: [e=worried]Pip was here. The door is locked and the tea is gone. @Nik3
== TapFriend
Nik: [e=shy]I always put out one too many. Lately it comes out right. @NikF
== Wait1
Nik: [e=closed]I'm used to being awake for other people. It's no trouble. @NikW
== Late
Nik: [e=neutral]I lock up at one. I always wait a little first. @NikN
== Winter
Nik: [e=smile]I put a stove by the gate. For whoever is late. @NikI
== Birthday
Nik: [e=shy]One chair too many today. No. It's exactly right. @NikB
== Inbox
Nik: [e=smile]You have letters. That box is the one I never lock. @NikM
