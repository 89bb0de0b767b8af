== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Nor: [e=neutral]Four hundred and... No. Good evening. Now I start again. @NorG
== LongTimeNoSee
Nor: [e=neutral]You were absent. It balanced better. I didn't like it. @NorL
== Settled
Nor: [e=neutral]One room. Entered. @NorS
== Tap1
Nor: [e=closed]What penny? @Nor1
== Tap2
Nor: [e=worried]Emil gave me a bun. I have been looking for the column since March. @Nor2
== Tap3
Nor: [e=neutral]Candles: twelve. Owls: also twelve. Coincidence. I shall watch it. @Nor3
== TapFriend
Nor: [e=shy]You don't add up. I've stopped trying. Tea? @NorF
== Wait1
Nor: [e=closed]Silence costs nothing. I've checked. @NorW
== Late
Nor: [e=closed]Don't speak. Seven hundred and six. ...You may speak. @NorN
== Winter
Nor: [e=worried]Coal: nine sacks. Winter: twelve. I've written to winter. @NorI
== Birthday
Nor: [e=smile]One cake. Eight slices. I counted you twice. On purpose. @NorB
== Inbox
Nor: [e=neutral]Letters for you. I haven't counted them. It isn't easy. @NorM
