== Start
> BGM SecondChair FADE=2 FADEOUT=1
> BACKGROUND corridor in 0.8
> ACTOR Nik POS=Center EXPRESSION=smile
Nik: Good evening, library, and thank you, you may stay closed. @nl00
He greets every lock by name. Each one clicks, as people nod. @nl01
> BACKGROUND greendoor crossfade 0.8
> WAIT 1
At the green door he says nothing. He only sets down the second lantern. @nl02
* Ask why @nl03
    Nik: [e=neutral]So that nobody on either side need think that this side is dark. @nl04
* Set yours beside it @nl05
    Nik: [e=shy]Two are, I admit, a great deal more polite than one. @nl06
You walk back in the dark. It is not far, if somebody hums. @nl07
