== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Ost: [e=laugh]You're dry! Good! Who brought you home? @OstG
== LongTimeNoSee
Ost: [e=smile]I kept a hook free for you! Two umbrellas applied! I said you'd be back! @OstL
== Settled
Ost: [e=smile]Indoors! An excellent place to be returned to. @OstS
== Tap1
Ost: [e=laugh]How do you do! No, not you. The door handle. @Ost1
== Tap2
Ost: [e=neutral]This one says it lives on the third floor. By the window. @Ost2
== Tap3
Ost: [e=surprised]Indoors and still no umbrella? You live dangerously! @Ost3
== TapFriend
Ost: [e=shy]Nobody ever came back for me to return. You do. @OstF
== Wait1
Ost: [e=worried]A drop! No, the tap! Everybody back to the stand! @OstW
== Late
Ost: [e=laugh]Nineteen umbrellas home! One's still out! It's having fun! @OstN
== Winter
Ost: [e=worried]They don't like snow! They want it to choose! Rain or not! @OstI
== Birthday
Ost: [e=laugh]This one asked to go with you! I shook on it! @OstB
== Inbox
Ost: [e=laugh]Letters! Somebody lets go, you pick up! Every umbrella's dream! @OstM
