== Start
> SFX Open
> BACKGROUND greenhouse in 0.5
> SFX Pipes LOOP IN=1.5 OUT=1
> ACTOR Fin POS=Center EXPRESSION=smile
Fin: [e=smile]Come in, but not there. That's the fern's side. @fin01
Fin: [e=neutral]The fern says welcome. It says it at some length. @fin02
Fin: [e=worried]The ivy and the fern both want the window. There's one window. @fin03
* Take turns. @fin04
    Fin: [e=think]They agreed. Now they disagree about clocks. @fin05
* Ask the window. @fin06
    Fin: [e=surprised]Nobody ever asked the window. ...It says it would like curtains. @fin07
Fin: [e=neutral]So I carry one of them round the building each evening. They see the lake. They complain about the lake. @fin08
Fin: [e=smile]Tonight it's the ivy. It has asked whether you would come, too. @fin09
Fin: [e=laugh]It asked more rudely than that. But it asked. @fin10
