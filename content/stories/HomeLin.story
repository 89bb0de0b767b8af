== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Lin: [e=smile]Evening. Bowl. @LinG
== LongTimeNoSee
Lin: [e=smile]You're thinner. Sit. @LinL
== Settled
Lin: [e=neutral]Good. A stove fits there. @LinS
== Tap1
Lin: [e=neutral]Taste. ...No. Taste again. @Lin1
== Tap2
Lin: [e=closed]What's in it? Water. @Lin2
== Tap3
Lin: [e=worried]The snails are fine. I asked Finley to ask. @Lin3
== TapFriend
Lin: [e=shy]Same bowl every time. Nobody else gets that one. @LinF
== Wait1
Lin: [e=neutral]Soon. @LinW
== Late
Lin: [e=neutral]Late. Soup. @LinN
== Winter
Lin: [e=smile]Cold. Bigger bowl. @LinI
== Birthday
Lin: [e=laugh]Your day. Two spoons. @LinB
== Inbox
Lin: [e=neutral]You have letters. Don't read them over the bowl. @LinM
