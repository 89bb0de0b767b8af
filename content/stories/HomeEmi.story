== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Emi: [e=laugh]You're home! Have you eaten? Here, it's warm. That's my pocket. @EmiG
== LongTimeNoSee
Emi: [e=smile]I saved you a bun every day. I also ate them every day. @EmiL
== Settled
Emi: [e=smile]This room needs a smell. Give me an hour and some flour. @EmiS
== Tap1
Emi: [e=worried]Left pocket, today's. Right pocket... take the left one. @Emi1
== Tap2
Emi: [e=neutral]I get up when Wesley goes to bed. We share the stairs. @Emi2
== Tap3
Emi: [e=surprised]You didn't finish it? Are you ill? Is it the bun? Is the bun ill? @Emi3
== TapFriend
Emi: [e=shy]I made one with your initial. It rose. So now it says something else. @EmiF
== Wait1
Emi: [e=neutral]I'm only checking my pockets. Somebody might get hungry. @EmiW
== Late
Emi: [e=smile]The oven's still warm! So I thought: one more. Or nine. @EmiN
== Winter
Emi: [e=laugh]Cold hands? Pocket. Left one. The right one's jam. @EmiI
== Birthday
Emi: [e=laugh]Happy birthday! It's the size of a chair! It has legs, too! @EmiB
== Inbox
Emi: [e=laugh]You've got letters! They smell of bread. That was my pocket. @EmiM
