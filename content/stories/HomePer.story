== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Per: [e=neutral]Good evening. Rule 44. Now you. @PerG
== LongTimeNoSee
Per: [e=smile]Absent, with reason. I wrote the reason. It was a good one. @PerL
== Settled
Per: [e=neutral]This room obeys sixteen rules. I shall not say which it doesn't. @PerS
== Tap1
Per: [e=smug]“Whoever reads this is reading.” Rule 7. People laugh. Nobody has broken it. @Per1
== Tap2
Per: [e=worried]Twenty-four of them aren't mine. They are shorter. And better. @Per2
== Tap3
Per: [e=closed]I don't run. I arrive firmly. @Per3
== TapFriend
Per: [e=shy]You kept rule 60 today. Nobody keeps rule 60. Thank you. @PerF
== Wait1
Per: [e=neutral]Waiting is permitted until the bell. Then it is called loitering. @PerW
== Late
Per: [e=neutral]Rule 9: nobody is up at this hour. We shall ignore each other. @PerN
== Winter
Per: [e=neutral]Rule 71: snow is left outside. It has been told. @PerI
== Birthday
Per: [e=smile]Rule 100: on this day, you may choose the rule. @PerB
== Inbox
Per: [e=smug]You have letters. Rule 52: “Letters are for opening.” @PerM
