using Nightlore.Studio;

var cast = Cast.Load("content/cast");
Sheet.People(cast, args.Length > 0 ? args[0] : "/tmp/fig-sheet.png", only: args.Length > 1 ? args[1] : null, cell: args.Length > 2 ? int.Parse(args[2]) : 300);
