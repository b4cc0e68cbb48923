Console.WriteLine("Vornak");
