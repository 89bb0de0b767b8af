== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Ian: [e=smile]Good evening. Nothing happened. It was lovely. @IanG
== LongTimeNoSee
Ian: [e=shy]You were gone, and I missed you. The committee says that's normal. @IanL
== Settled
Ian: [e=neutral]A room with four walls. I counted. I like to be sure. @IanS
== Tap1
Ian: [e=neutral]I had toast. Then I had toast again. Colby took notes. @Ian1
== Tap2
Ian: [e=worried]Somebody has to be ordinary. There was a vote. @Ian2
== Tap3
Ian: [e=surprised]My shadow? It's on the left. It's always on the left. Isn't yours? @Ian3
== TapFriend
Ian: [e=shy]With you I forget that I am being studied. So do they. @IanF
== Wait1
Ian: [e=neutral]I'm waiting in the usual way. @IanW
== Late
Ian: [e=smile]The committee is asleep. I could do anything. I'll sit. @IanN
== Winter
Ian: [e=neutral]It snowed on everybody today. Equally. I enjoyed that. @IanI
== Birthday
Ian: [e=smile]A day about somebody else. Thank you. Happy birthday. @IanB
== Inbox
Ian: [e=smile]You have letters. So do I. Mine ask what I did today. @IanM
