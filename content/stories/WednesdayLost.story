== Start
> BGM Wind FADE=2 FADEOUT=1
> BACKGROUND rooftops in 1
> UILAYER Chimney
Hector sits by the third chimney, in front of a chessboard. One move is missing. @wl01
> ACTOR Hec POS=Left EXPRESSION=worried
Hec: I sent my answer on Tuesday. By bird. The bird is called Wednesday. @wl02
> ACTOR Wil POS=Right EXPRESSION=laugh
Wil: A lost letter? Say no more! Really, I'm not allowed to hear more! @wl03
Wilmot weighs an empty envelope in one hand, and smiles. @wl04
Wil: [e=smile]It was good news. I can feel where it was. @wl05
Hec: [e=think]It was a bishop. @wl06
Wil: [e=surprised]And who are you playing? @wl07
Hec: [e=neutral]I don't know. I have been thinking about it since breakfast. @wl08
* Search the sky @wl09
    Clouds, a weathercock, eleven pigeons. None of them looks guilty. @wl10
* Search the board @wl11
    A feather lies on the board, two squares from where it should be. @wl12
    Hec: [e=surprised]That is a good move. @wl13
Wil: [e=laugh]To the greenhouse! That's where birds go when they have something to hide! @wl14
Hec: [e=shy]I'll come, too. When I have finished this thought. @wl15
Hector arrives on Friday. @wl16
