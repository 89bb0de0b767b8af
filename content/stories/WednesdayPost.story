== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND rooftops in 1
> UILAYER Chessboard
Wednesday comes on a Wednesday. It lands on the board and knocks over a pawn. @wp01
> ACTOR Hec POS=Left EXPRESSION=surprised
Hec: This is my letter. I wrote it. It is addressed to me. @wp02
> ACTOR Wil POS=Right EXPRESSION=think
Wil: The address is perfect! It says who sent it. Twice! @wp03
Hec: [e=shy]I didn't know where they live. So I wrote where I do. @wp04
> CLEAR Wil 0.3
> ACTOR Arn POS=Right EXPRESSION=shy
Arn: It has brought every letter back. It thought you would like the company. @wp05
> WAIT 1
There are thirty-one letters. Hector lays them next to the board, in order. @wp06
* Sit down at the board @wp07
    You sit down on the other side and move the bishop. @wp08
    Hec: [e=smile]I was afraid of that one. Take your time. I will. @wp09
* Write a new address @wp10
    You write: "To whoever is awake." The bird reads it, nods, and flies out over the lake. @wp11
    Hec: [e=smile]That should find somebody. @wp12
Arn: [e=smile]Was it good news? @wp13
Hec: [e=think]I will know on Tuesday. @wp14
