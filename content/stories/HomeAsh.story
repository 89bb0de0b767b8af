== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Ash: [e=neutral]You came in. The door let you. I watched how. @AshG
== LongTimeNoSee
Ash: [e=smile]You were gone for nineteen moons of moss. That is short, they say. @AshL
== Settled
Ash: [e=neutral]The moon falls here at four. I will stand there at four. @AshS
== Tap1
Ash: [e=surprised]You knock, and then you are inside. In between is the part I don't understand. @Ash1
== Tap2
Ash: [e=neutral]Gregor asked where the forest ends. I showed him my hand. @Ash2
== Tap3
Ash: [e=closed]I was not looking at you. I was looking with you. @Ash3
== TapFriend
Ash: [e=shy]You are the part of indoors that I understand. @AshF
== Wait1
Ash: [e=closed]Waiting is what trees call standing. @AshW
== Late
Ash: [e=neutral]At this hour doors are only dark walls. Almost. @AshN
== Winter
Ash: [e=neutral]The window has grown leaves. They melt if you ask. @AshI
== Birthday
Ash: [e=smile]You have another ring. Trees keep theirs inside. @AshB
== Inbox
Ash: [e=think]Your letters are waiting. They are good at it. I practise. @AshM
